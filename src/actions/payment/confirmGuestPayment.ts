import { askYesNo } from '@/common/feedback'
import { openLoginPage } from '@/runtime/login'

/** Asks a user whose login has expired whether to log in or to pay as a guest. Returns whether to pay as a guest. */
export async function confirmGuestPayment() {
  const wantsLogin = await askYesNo({
    title: '登录已过期',
    content: '登录后支付，可使用您的卡券。',
    confirmText: '去登录',
    cancelText: '不登录，直接支付',
  })
  if (wantsLogin) await openLoginPage()
  // If the user closes the dialog without an answer, `wantsLogin` is undefined and the payment stops.
  return wantsLogin === false
}
