import { showConfirm, toast, toastError } from '@/common/feedback'
import { openInBrowser } from './app'
import { isPhoneMocked, withMock } from './mockPhone'
import { isNative } from './native'

export interface PayResult {
  /** Whether the order is paid. Undefined if the payment app hasn't reported the result. */
  paid?: boolean
  reason?: string
}

/** Payment data that the server has prepared for the WeChat app. */
export interface WxAppPayOrder {
  appid?: string
  noncestr?: string
  package?: string
  prepayid?: string
  partnerid?: string
  timestamp?: string | number
  sign?: string
}

export interface WeChatUser {
  openid: string
  unionId?: string
  nickName?: string
  image?: string
}

/** Asks the user to share their WeChat account. Returns undefined if the user refuses or WeChat isn't available. */
export async function requestWeChatAccount(): Promise<WeChatUser | undefined> {
  if (isNative) return (await import('./weChatApp')).requestWeChatProfile()
  if (!isPhoneMocked) return void toast('请在手机App里关联微信')
  return withMock('weChatLogin', undefined, () => ({ openid: 'browser', unionId: 'browser', nickName: '微信用户' }))
}

/**
 * Opens a page of a WeChat mini program. Returns whether the mini program has opened. The mock in the browser returns
 * 'paid' if the user has paid in the mini program. The real WeChat doesn't report payments.
 */
export async function openMiniProgram(miniProgramId: string, path: string): Promise<boolean | 'paid'> {
  if (isNative) return (await import('./weChatApp')).openMiniProgramInWeChatApp(miniProgramId, path)
  if (!isPhoneMocked) {
    toast('微信小程序打开失败')
    return false
  }
  const result = await withMock('miniProgram', { account: miniProgramId, path }, async () => {
    const { runMockMiniProgram } = await import('./mockPayments')
    return runMockMiniProgram(miniProgramId, path)
  })
  return result === 'paid' ? 'paid' : true
}

/** Opens a customer service chat in WeChat. `address` is the URL of a web page that opens the chat. */
export async function openCustomerServiceChat(chat: { corporation: string; address: string }) {
  if (!chat.address) return toast('暂无微信客服')
  if (!isPhoneMocked) {
    return openInBrowser(chat.address).catch((error: unknown) =>
      toastError(`获取服务失败，不支持该操作。${JSON.stringify(error)}`),
    )
  }
  return withMock('customerChat', chat, async () => {
    await showConfirm({ title: '微信客服', content: '在手机上，这里会打开微信客服聊天。', cancelText: false })
    return undefined
  })
}

export async function payWithWeChat(order: WxAppPayOrder): Promise<PayResult> {
  if (isNative) {
    try {
      const { payInWeChatApp } = await import('./weChatApp')
      return await payInWeChatApp(order)
    } catch (error) {
      return toFailedPayment(error)
    }
  }
  if (!isPhoneMocked) {
    toast('请在手机App里用微信支付')
    return { paid: false }
  }
  return withMock('weChatPay', order, async () => {
    const { payInMockSheet } = await import('./mockPayments')
    const payment = await payInMockSheet('微信支付', { ...order })
    return { paid: Boolean(payment) }
  })
}

/** Converts an error from a payment plugin to the result of a failed payment. */
export const toFailedPayment = (error: unknown): PayResult => ({
  paid: false,
  reason: error instanceof Error ? error.message : JSON.stringify(error),
})
