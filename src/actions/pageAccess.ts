import { ref } from 'vue'
import { api, needsLogin, getErrorMessage, retryOnce, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { $on, back, onShow, createPageCheck, useEvent } from '@/runtime'
import { confirmLeave } from '@/runtime/confirmLeave'
import { openLoginPage } from '@/runtime/login'
import { persist } from '@/runtime/persist'
import { store } from '@/store'
import { discardIfUserChanged } from './user'

/**
 * Closes the current page and tells the user why. `reason` is a message, or the server's error reply. If the reply asks
 * for a login, opens the login page instead.
 */
export async function leavePageWithError(reason: string | Reply<unknown, unknown>) {
  if (typeof reason !== 'string' && needsLogin(reason)) {
    await openLoginPage()
    return
  }
  await back()
  toast(typeof reason === 'string' ? reason : getErrorMessage(reason))
}

/**
 * Restricts a page to logged-in users. Each time the page is shown, calls `listener` if the user is logged in, and
 * opens the login page if not. Also opens the login page if the login expires while the page is open.
 *
 *     requireLoginOnShow()
 *     requireLoginOnShow(load)
 *     requireLoginOnShow(load, '您还未登录')      // shows this message before the login page opens
 */
export function requireLoginOnShow(listener?: (from?: 'app') => unknown, loginMessage = '') {
  // Create this check while the page is on top. Later, the check tells whether the same page is on top again.
  const isOnTop = createPageCheck()
  let hasOpenedLogin = false
  /** Whether the app has already tried to close the page because the user didn't log in. */
  let hasTriedToClose = false

  async function handleShow(from?: 'app') {
    if (store.login) {
      hasOpenedLogin = hasTriedToClose = false
      return listener?.(from)
    }
    if (hasTriedToClose) return undefined
    if (hasOpenedLogin) {
      // The user has left the login page without logging in, so close this page instead of opening the login page
      // again. If the page contains an unsent form, ask first, but only once. Otherwise, the app would ask again
      // whenever the page is shown, for example after the user has taken a photo.
      hasTriedToClose = true
      return (await confirmLeave()) ? back() : undefined
    }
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
  /** Role that the page requires. Also the key under which the server's last reply is saved. */
  role: 'merchant' | 'farm' | 'meatPlant'
  /** Asks the server for the user's role: `api.merchant.Merchant_status`. */
  check: () => Promise<Reply<Data>>
  isAllowed: (data: Data) => boolean
  /** Message for users without the role. */
  deniedMessage: string
}

/**
 * The server's last reply to each role check. If there is no response, the app uses this reply instead, even after a
 * restart.
 */
const lastRoleData = persist(ref<Record<string, unknown>>({}), 'said')
$on('userChanged', () => (lastRoleData.value = {}))

/**
 * Restricts a page to users with a role, even if they open it through a link, a notification or a QR code. The returned
 * promise resolves once the role is confirmed. For all other users, closes the page with an error message or opens the
 * login page.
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
        if (!reply) await leavePageWithError('网络不太好，请稍后再试')
        else await leavePageWithError(isRefused ? reply : deniedMessage)
      }
    }),
  )
}

/** A merchant's `status` after the operator has approved the application. */
const approved = 2

/**
 * Restricts a page to merchants and closes it for all other users. The returned promise resolves once the server has
 * confirmed that the user is a merchant:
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
