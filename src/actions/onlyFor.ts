import { api } from '@/api'
import { signInFirst } from './signInFirst'
import { own } from './user'
import { $Loading, toast } from '@/common/feedback'
import { back, onShow, stillHere } from '@/runtime'
import { store } from '@/store'

/** Closes the page and says why there is nothing on it for this user. */
export async function turnAway(words: string) {
  await back()
  toast(words)
}

/**
 * At each show of a page that is for somebody signed in; the others are sent to the login page. Who comes back from
 * there as he went is led one page further back, not asked again.
 *
 *     onShowSignedIn()
 *     onShowSignedIn(load)
 *     onShowSignedIn(load, '您还未登录')      // says so first
 */
export function onShowSignedIn(listener?: () => unknown, why = '') {
  let asked = false
  onShow(async () => {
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
  })
}

const approved = 2

/**
 * For pages of a merchant, whatever led there: an address, a notice, a code. Tells whether he is one; everybody else is
 * turned away.
 *
 *     if (await onlyMerchants()) void list.restart()
 */
export async function onlyMerchants() {
  const here = stillHere()
  $Loading(true, '商户验证中')
  const reply = await own(api.merchant.Merchant_status({}))
    .catch(() => undefined)
    .finally(() => $Loading(false))
  const known = reply?.code === 1 && Number(reply.data?.status) === approved
  if (!known && here()) await turnAway(reply ? '您还不是商户' : '网络不太好，请稍后再试')
  return known
}
