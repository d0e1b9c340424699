import { api, needsLogin, refusal, type Reply } from '@/api'
import { signInFirst } from '@/runtime/signInFirst'
import { own } from './user'
import { $Loading, toast } from '@/common/feedback'
import { back, onShow, stillHere, useEvent } from '@/runtime'
import { store } from '@/store'

/**
 * Closes the page and says why there is nothing on it for this user, in these words or those of the server's refusal.
 * Whom it doesn't know signs in first.
 */
export async function turnAway(why: string | Reply<unknown, unknown>) {
  if (typeof why !== 'string' && needsLogin(why)) return void (await signInFirst())
  await back()
  toast(typeof why === 'string' ? why : refusal(why))
}

/**
 * At each show of a page that is for somebody signed in; the others are sent to the login page, also when the login ends
 * while the page is open. Who comes back from there as he went is led one page further back, not asked again.
 *
 *     onShowSignedIn()
 *     onShowSignedIn(load)
 *     onShowSignedIn(load, '您还未登录')      // says so first
 */
export function onShowSignedIn(listener?: () => unknown, why = '') {
  // A page that opens is on top.
  const shown = stillHere()
  let asked = false
  async function show() {
    if (store.login) {
      asked = false
      return listener?.()
    }
    if (asked) return back()
    asked = true
    if (why) {
      toast(why)
      const here = stillHere()
      await new Promise((read) => setTimeout(read, 500))
      if (!here()) return
    }
    return signInFirst()
  }
  onShow(show)
  useEvent('loginEnded', () => void (shown() && !asked && show()))
}

const approved = 2

/**
 * For pages of a merchant, whatever led there: an address, a notice, a code. Goes on once he is known to be one; everybody
 * else signs in first, or is turned away.
 *
 *     void onlyMerchants().then(list.restart)
 */
export function onlyMerchants() {
  let known = false
  return new Promise<void>((goOn) =>
    onShowSignedIn(async () => {
      if (known) return
      const here = stillHere()
      $Loading(true, '商户验证中')
      const reply = await own(api.merchant.Merchant_status({}))
        .catch(() => undefined)
        .finally(() => $Loading(false))
      known = reply?.code === 1 && Number(reply.data?.status) === approved
      if (known) goOn()
      else if (store.login && here()) await turnAway(reply ? '您还不是商户' : '网络不太好，请稍后再试')
    }),
  )
}
