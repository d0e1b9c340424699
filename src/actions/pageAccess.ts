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
 * Closes the page and tells the user why it can't be used. `reason` is a message or the reply with the server's error.
 * If the server wants a login, opens the login page instead.
 */
export async function denyAccess(reason: string | Reply<unknown, unknown>) {
  if (typeof reason !== 'string' && needsLogin(reason)) {
    await openLoginPage()
    return
  }
  await back()
  toast(typeof reason === 'string' ? reason : getErrorMessage(reason))
}

/**
 * Restricts a page to users who are logged in. Calls `listener` each time such a user sees the page. Opens the login
 * page for all others, also if the login expires while the page is open.
 *
 *     requireLoginOnShow()
 *     requireLoginOnShow(load)
 *     requireLoginOnShow(load, '您还未登录')      // shows this message before the login page opens
 */
export function requireLoginOnShow(listener?: (from?: 'app') => unknown, loginMessage = '') {
  // Since this page is just opening, the check tells later whether it's on top.
  const isOnTop = createPageCheck()
  let hasOpenedLogin = false

  async function handleShow(from?: 'app') {
    if (store.login) {
      hasOpenedLogin = false
      return listener?.(from)
    }
    // The user has left the login page without logging in. Opening it again would trap the user there.
    if (hasOpenedLogin) return back()
    hasOpenedLogin = true
    if (loginMessage) {
      toast(loginMessage)
      const isStillHere = createPageCheck()
      await new Promise((resolve) => setTimeout(resolve, 500))
      if (!isStillHere()) return undefined
    }
    return openLoginPage()
  }

  onShow(handleShow)
  useEvent('loginExpired', () => {
    if (isOnTop() && !hasOpenedLogin) void handleShow()
  })
}

interface RoleRequirement<Data> {
  /** Text of the loading indicator during the check. */
  loading?: string
  /** Name of the role. The server's last reply is saved under this name. */
  role: 'merchant' | 'farm' | 'meatPlant'
  /** API method that returns the user's role: `api.merchant.Merchant_status`. */
  check: () => Promise<Reply<Data>>
  isAllowed: (data: Data) => boolean
  /** Message for users without the role. */
  deniedMessage: string
}

/**
 * The server's last reply for each role. The app falls back on it if the network is too weak to ask again, even after a
 * restart.
 */
const lastRoleData = persist(ref<Record<string, unknown>>({}), 'said')
$on('userChanged', () => (lastRoleData.value = {}))

/**
 * Restricts a page to users with a role, even if it's opened by a link, notification or code. The returned promise
 * resolves once the role is confirmed. All other users are sent to the login page, or back with an error message.
 */
export function requireRole<Data>({ loading, role, check, isAllowed, deniedMessage }: RoleRequirement<Data>) {
  let isConfirmed = false
  return new Promise<void>((resolve) =>
    requireLoginOnShow(async () => {
      if (isConfirmed) return
      const isStillHere = createPageCheck()
      const reply = await withLoading(discardIfUserChanged(retryOnce(check)), loading).catch(() => undefined)
      if (reply?.code === 1) lastRoleData.value = { ...lastRoleData.value, [role]: reply.data }

      const isRefused = reply !== undefined && reply.code !== 1
      isConfirmed = !isRefused && role in lastRoleData.value && isAllowed(lastRoleData.value[role] as Data)
      if (isConfirmed) {
        resolve()
      } else if (store.login && isStillHere()) {
        if (!reply) await denyAccess('网络不太好，请稍后再试')
        else await denyAccess(isRefused ? reply : deniedMessage)
      }
    }),
  )
}

/** Value of `status` in a merchant record. */
const approved = 2

/**
 * Restricts a page to merchants. The returned promise resolves once the server has confirmed that the user is a
 * merchant:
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
