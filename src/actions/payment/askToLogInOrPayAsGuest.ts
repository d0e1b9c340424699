import { askYesNo } from '@/common/feedback'

/**
 * Asks a user whose login has expired whether to log in or to pay as a guest. Returns 'aborted' if the user closes
 * the dialog without an answer.
 */
export async function askToLogInOrPayAsGuest() {
  const wantsLogin = await askYesNo({
    title: '登录已过期',
    content: '登录后支付，可使用您的卡券。',
    confirmText: '去登录',
    cancelText: '不登录，直接支付',
  })
  if (wantsLogin === undefined) return 'aborted'
  return wantsLogin ? 'wantsLogin' : 'paysAsGuest'
}
