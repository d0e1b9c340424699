import { ref } from 'vue'
import { api, needsLogin, getErrorMessage, retryOnce, type Reply } from '@/api'
import { openLoginPage } from '@/runtime/login'
import { discardIfUserChanged } from './user'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { $on, back, onShow, createPageCheck, useEvent } from '@/runtime'
import { persist } from '@/runtime/persist'
import { store } from '@/store'

/**
 * Closes the page and says why there is nothing on it for this user, in these words or those of the server's refusal.
 * Whom it doesn't know signs in first.
 */
export async function denyAccess(why: string | Reply<unknown, unknown>) {
  if (typeof why !== 'string' && needsLogin(why)) return void (await openLoginPage())
  await back()
  toast(typeof why === 'string' ? why : getErrorMessage(why))
}

/**
 * For pages of people who are signed in: calls `listener` each time the page is shown. Guests are sent to the login page,
 * also when the login ends while the page is open. If they come back without signing in, the page closes: sent to the
 * login again, they would never get out.
 *
 *     requireLoginOnShow()
 *     requireLoginOnShow(load)
 *     requireLoginOnShow(load, '您还未登录')      // says so first
 */
export function requireLoginOnShow(listener?: (from?: 'app') => unknown, why = '') {
  // A page that opens is on top.
  const shown = createPageCheck()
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
      const isStillHere = createPageCheck()
      await new Promise((read) => setTimeout(read, 500))
      if (!isStillHere()) return
    }
    return openLoginPage()
  }
  onShow(show)
  useEvent('loginExpired', () => void (shown() && !asked && show()))
}

interface RoleRequirement<Data> {
  /** Title of the loading indicator while the server is asked. */
  loading?: string
  /** As what the user is known: his last answer lasts under this name. */
  role: 'merchant' | 'farm' | 'meatWorks'
  /** The method that tells: `api.merchant.Merchant_status`. */
  check: () => Promise<Reply<Data>>
  isAllowed: (data: Data) => boolean
  /** What the others are told. */
  deniedMessage: string
}

/**
 * What the server has said last about what this user is. It holds while the signal is too weak to ask again, also when the
 * app starts.
 */
const said = persist(ref<Record<string, unknown>>({}), 'said')
$on('userChanged', () => (said.value = {}))

/**
 * For pages of people with a role, whatever led there: an address, a notice, a code. Goes on once the user is known to
 * have it; everybody else signs in first, or is turned away.
 */
export function requireRole<Data>({ loading, role, check, isAllowed, deniedMessage }: RoleRequirement<Data>) {
  let known = false
  return new Promise<void>((goOn) =>
    requireLoginOnShow(async () => {
      if (known) return
      const isStillHere = createPageCheck()
      const reply = await withLoading(discardIfUserChanged(retryOnce(check)), loading).catch(() => undefined)
      if (reply?.code === 1) said.value = { ...said.value, [role]: reply.data }
      known = (!reply || reply.code === 1) && role in said.value && isAllowed(said.value[role] as Data)
      if (known) goOn()
      else if (store.login && isStillHere())
        await denyAccess(!reply ? '网络不太好，请稍后再试' : reply.code === 1 ? deniedMessage : reply)
    }),
  )
}

const approved = 2

/**
 * For pages of a merchant.
 *
 *     void requireMerchant().then(list.restart)
 */
export const requireMerchant = () =>
  requireRole({
    loading: '商户验证中',
    role: 'merchant',
    check: api.merchant.Merchant_status,
    isAllowed: (data) => Number(data?.status) === approved,
    deniedMessage: '您还不是商户',
  })
