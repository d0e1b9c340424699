import { toast } from '@/common/feedback'
import { ensurePageLoaded } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { store } from '@/store'

/**
 * Makes sure that the user is logged in before an action continues. If not, shows `loginMessage` and opens the login
 * page. Returns true once the user has logged in and returned, and the page has loaded the user's data:
 *
 *     if (!(await requireLogin())) return
 */
export async function requireLogin(loginMessage = '') {
  if (store.login) return true
  const page = getTopPage()
  if (loginMessage) {
    toast(loginMessage)
    const readingTime = 300
    await new Promise((resolve) => setTimeout(resolve, readingTime))
  }
  const isLoggedIn = await openLoginAndWait(page)
  return isLoggedIn && ensurePageLoaded()
}
