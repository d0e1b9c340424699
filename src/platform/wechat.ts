import { common } from '@/api'
import { showConfirm, toast, toastError } from '@/common/feedback'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import { parseUrl, type Query } from '@/runtime/pageUrl'
import { openInBrowser } from './app'
import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'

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
  const result = await withMock('miniProgram', { account: miniProgramId, path }, () =>
    runMockMiniProgram(miniProgramId, path),
  )
  return result === 'paid' ? 'paid' : true
}

/** Mocks the payment page of the operator's mini program. For any other page, only shows a message with its path. */
async function runMockMiniProgram(miniProgramId: string, path: string) {
  const { path: page, query } = parseUrl(path)
  if (page !== 'pages/pay/pay') {
    await showConfirm({ title: '微信小程序', content: `${miniProgramId}\n${path}`, cancelText: false })
    return 'cancelled'
  }
  const payment = await payInMockSheet('微信小程序', query)
  if (!payment) return 'cancelled'
  showMockPaymentResult(query, payment)
  return 'paid'
}

/** Opens the page that the user sees after a mocked payment. The real mini program shows the result itself. */
function showMockPaymentResult(order: Query, payment: MockPayment) {
  const { order_type, orderid, school_type, payment_order, order_number, token } = order
  if (Number(order_type) === OrderKind.takeaway) {
    // This is the list of takeaway orders, where the user sees when the meal arrives.
    void replace('pages/wmall/my/list/list')
    return
  }
  // Payments for an order or a card have at least one of these fields. Without them, the user pays a shop directly.
  const hasOrderOrCard = order_type || orderid || school_type || payment_order || order_number
  if (hasOrderOrCard) {
    void replace('pages/publicPage/successpay', { type: order_type })
    return
  }
  // With an order id, the success page lets the user rate the shop. Guests have no token and can't rate shops.
  const orderIdToRate = token && payment.order_id
  void replace('pages/publicPage/successpay', { type: OrderKind.scanToPay, order_id: orderIdToRate })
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
    const payment = await payInMockSheet('微信支付', { ...order })
    return { paid: Boolean(payment) }
  })
}

/** Converts an error from a payment plugin to the result of a failed payment. */
export const toFailedPayment = (error: unknown): PayResult => ({
  paid: false,
  reason: error instanceof Error ? error.message : JSON.stringify(error),
})

/** A payment that the local server has recorded. */
export interface MockPayment {
  order_id: number
}

/**
 * How long the mocked payment app takes to open, in ms. Like a real payment app, it opens so slowly that a quick second
 * tap still hits the page below.
 */
const openingTime = 500

/**
 * Shows an order in a sheet that mocks a payment app. If the user pays, the local server records the payment, and this
 * function returns it. Returns undefined if the user cancels.
 */
export async function payInMockSheet(title: string, order: Record<string, unknown>): Promise<MockPayment | undefined> {
  await new Promise((resolve) => setTimeout(resolve, openingTime))
  const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockPaymentSheet.vue')])
  // The user may tap the payment button again if there was no response. This id tells the server that it's the same
  // payment.
  const sheet_id = `${Date.now()}-${Math.random()}`
  // The local server mocks the payment apps under the path `/standin`.
  const askServer = (action: 'price' | 'pay') => common.post(`/standin/${action}`, { ...order, sheet_id })
  return openSheet<MockPayment | undefined>(sheet.default, { title, order, askServer })
}
