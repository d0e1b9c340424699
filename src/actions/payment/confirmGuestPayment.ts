import { askYesNo } from '@/common/feedback'
import { ensureLoaded } from '@/runtime'
import { openLoginPage } from '@/runtime/login'
import { store } from '@/store'
import { $getUserInfo } from '../user'

/** Asks users with an expired login whether to log in or to pay as a guest. Returns whether to continue the payment. */
export async function confirmGuestPayment() {
  if (store.login && !(await ensureLoaded($getUserInfo()))) return false
  // The login page deletes an expired login. If the user then goes back without logging in, `hasUser` still returns
  // true.
  const isLoginExpired = !store.login && store.hasUser()
  if (!isLoginExpired) return true

  const wantsLogin = await askYesNo({
    title: '登录已过期',
    content: '登录后支付，可使用您的卡券。',
    confirmText: '去登录',
    cancelText: '不登录，直接支付',
  })
  if (wantsLogin) await openLoginPage()
  // If the user closes the dialog without an answer, `wantsLogin` is undefined and the payment stops.
  const wantsToPayAsGuest = wantsLogin === false
  return wantsToPayAsGuest
}
