import { toast } from '@/common/feedback'
import { ensurePageLoaded } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { store } from '@/store'

/**
 * Makes sure that the user is logged in before an action continues. Guests are sent to the login page, after the
 * optional `loginMessage`. Returns true once they are back and the page has loaded their data:
 *
 *     if (!(await requireLogin())) return
 */
export async function requireLogin(loginMessage = '') {
  if (store.login) return true
  const page = getTopPage()
  if (loginMessage) {
    toast(loginMessage)
    await new Promise((resolve) => setTimeout(resolve, 300))
  }
  const isLoggedIn = await openLoginAndWait(page)
  return isLoggedIn && ensurePageLoaded()
}
