import { toast } from '@/common/feedback'
import { pageKnown } from '@/runtime'
import { signInToGoOn } from '@/runtime/signInFirst'
import { topPage } from '@/runtime/stack'
import { store } from '@/store'

/**
 * For what guests can't even begin. Whoever isn't signed in does so now, told `why` if that isn't plain, and what he has
 * tapped goes on once he is back and the page knows what it shows him:
 *
 *     if (!(await signedIn())) return
 */
export async function signedIn(why = '') {
  if (store.login) return true
  const page = topPage()
  if (why) {
    toast(why)
    await new Promise((read) => setTimeout(read, 300))
  }
  return (await signInToGoOn(page)) && pageKnown()
}
