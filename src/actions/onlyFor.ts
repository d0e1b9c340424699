import { ref } from 'vue'
import { api, needsLogin, refusal, surely, type Reply } from '@/api'
import { signInFirst } from '@/runtime/signInFirst'
import { own } from './user'
import { toast } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'
import { $on, back, onShow, stillHere, useEvent } from '@/runtime'
import { lasting } from '@/runtime/lasting'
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
 * For pages of people who are signed in: calls `listener` each time the page is shown. Guests are sent to the login page,
 * also when the login ends while the page is open. If they come back without signing in, the page closes: sent to the
 * login again, they would never get out.
 *
 *     onShowSignedIn()
 *     onShowSignedIn(load)
 *     onShowSignedIn(load, '您还未登录')      // says so first
 */
export function onShowSignedIn(listener?: (from?: 'app') => unknown, why = '') {
  // A page that opens is on top.
  const shown = stillHere()
  let asked = false
  async function show(from?: 'app') {
    if (store.login) {
      asked = false
      return listener?.(from)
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

interface Admission<Data> {
  /** Title of the loading indicator while the server is asked. */
  loading?: string
  /** As what the user is known: his last answer lasts under this name. */
  as: 'merchant' | 'farm' | 'meatWorks'
  /** The method that tells: `api.merchant.Merchant_status`. */
  check: () => Promise<Reply<Data>>
  admits: (data: Data) => boolean
  /** What the others are told. */
  why: string
}

/**
 * What the server has said last about what this user is. It holds while the signal is too weak to ask again, also when the
 * app starts.
 */
const said = lasting(ref<Record<string, unknown>>({}), 'said')
$on('anotherUser', () => (said.value = {}))

/**
 * For pages of people with a role, whatever led there: an address, a notice, a code. Goes on once the user is known to
 * have it; everybody else signs in first, or is turned away.
 */
export function onlyWhom<Data>({ loading, as, check, admits, why }: Admission<Data>) {
  let known = false
  return new Promise<void>((goOn) =>
    onShowSignedIn(async () => {
      if (known) return
      const here = stillHere()
      const reply = await whileLoading(own(surely(check)), loading).catch(() => undefined)
      if (reply?.code === 1) said.value = { ...said.value, [as]: reply.data }
      known = (!reply || reply.code === 1) && as in said.value && admits(said.value[as] as Data)
      if (known) goOn()
      else if (store.login && here()) await turnAway(!reply ? '网络不太好，请稍后再试' : reply.code === 1 ? why : reply)
    }),
  )
}

const approved = 2

/**
 * For pages of a merchant.
 *
 *     void onlyMerchants().then(list.restart)
 */
export const onlyMerchants = () =>
  onlyWhom({
    loading: '商户验证中',
    as: 'merchant',
    check: api.merchant.Merchant_status,
    admits: (data) => Number(data?.status) === approved,
    why: '您还不是商户',
  })
