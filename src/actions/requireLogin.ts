import { toast } from '@/common/feedback'
import { ensurePageLoaded } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { store } from '@/store'

/**
 * For what guests can't even begin. Whoever isn't signed in does so now, told `why` if that isn't plain, and what he has
 * tapped goes on once he is back and the page knows what it shows him:
 *
 *     if (!(await signedIn())) return
 */
export async function requireLogin(why = '') {
  if (store.login) return true
  const page = getTopPage()
  if (why) {
    toast(why)
    await new Promise((read) => setTimeout(read, 300))
  }
  return (await openLoginAndWait(page)) && ensurePageLoaded()
}
