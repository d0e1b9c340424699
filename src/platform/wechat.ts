import { common } from '@/api'
import { showConfirm, toast, toastError } from '@/common/feedback'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import { parseUrl, type Query } from '@/runtime/pageUrl'
import { openInBrowser } from './app'
import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'

export interface PayResult {
  /** Whether the order is paid. Undefined if the payment app has reported no result. */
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

/** Returns the user's WeChat account, or undefined if the user doesn't want to share it or WeChat isn't available. */
export async function requestWeChatAccount(): Promise<WeChatUser | undefined> {
  if (isNative) return (await import('./weChatApp')).loginInWeChatApp()
  if (!isPhoneMocked) return void toast('请在手机App里关联微信')
  return withMock('weChatLogin', undefined, () => ({ openid: 'browser', unionId: 'browser', nickName: '微信用户' }))
}

/**
 * Opens a page of a WeChat mini program. `accountId` is the id of the mini program. Returns whether the
 * mini program has opened, or 'paid' after a payment. Only the mock in the browser can return 'paid',
 * because WeChat doesn't report payments.
 */
export async function openMiniProgram(accountId: string, path: string): Promise<boolean | 'paid'> {
  if (isNative) return (await import('./weChatApp')).launchMiniProgram(accountId, path)
  if (!isPhoneMocked) {
    toast('微信小程序打开失败')
    return false
  }
  const result = await withMock('miniProgram', { account: accountId, path }, () => runMockMiniProgram(accountId, path))
  return result === 'paid' ? 'paid' : true
}

/** Shows a payment sheet in place of the operator's mini program, or a message for any other page of a mini program. */
async function runMockMiniProgram(accountId: string, path: string) {
  const { path: page, query } = parseUrl(path)
  if (page !== 'pages/pay/pay') {
    await showConfirm({ title: '微信小程序', content: `${accountId}\n${path}`, cancelText: false })
    return 'cancelled'
  }
  const payment = await payInMockSheet('微信小程序', query)
  if (!payment) return 'cancelled'
  showMockPaymentResult(query, payment)
  return 'paid'
}

/** Opens the app's own page for a successful payment. The real mini program shows the result itself. */
function showMockPaymentResult(order: Query, payment: MockPayment) {
  const { order_type, orderid, school_type, payment_order, order_number, token } = order
  // After ordering a meal, the user wants to see when it arrives.
  if (Number(order_type) === OrderKind.takeaway) {
    void replace('pages/wmall/my/list/list')
    return
  }
  // With none of these fields, the user pays a shop directly, and not for an order or a card.
  // Door orders are rated later.
  const isScanToPay = !(order_type || orderid || school_type || payment_order || order_number)
  // With the order's id, the user can rate the shop at once. Guests have no token and can't rate it.
  const shopQuery = { type: OrderKind.scanToPay, order_id: token && payment.order_id }
  void replace('pages/publicPage/successpay', isScanToPay ? shopQuery : { type: order_type })
}

/** Opens a customer service chat in WeChat. `address` is the URL of a web page that leads to the chat. */
export async function openCustomerChat(chat: { corporation: string; address: string }) {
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
  if (isNative) return import('./weChatApp').then(({ payInWeChatApp }) => payInWeChatApp(order)).catch(toFailedPayment)
  if (!isPhoneMocked) {
    toast('请在手机App里用微信支付')
    return { paid: false }
  }
  return withMock('weChatPay', order, async () => {
    const payment = await payInMockSheet('微信支付', { ...order })
    return { paid: Boolean(payment) }
  })
}

/** Converts an error of a payment plugin to the result of a failed payment. */
export const toFailedPayment = (error: unknown): PayResult => ({
  paid: false,
  reason: error instanceof Error ? error.message : JSON.stringify(error),
})

/** The payment that the local server has recorded. */
export interface MockPayment {
  order_id: number
}

/**
 * Time that the mocked payment app takes to open, in ms. During this time, a second tap hits the page that opened it.
 */
const openingTime = 500

/**
 * Shows an order in a sheet that mocks a payment app. Returns undefined if the user cancels. Otherwise the
 * local server records the payment.
 */
export async function payInMockSheet(title: string, order: Record<string, unknown>): Promise<MockPayment | undefined> {
  await new Promise((resolve) => setTimeout(resolve, openingTime))
  const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockPaymentSheet.vue')])
  // With this id, the server recognises a repeated payment from the same sheet, for example after a lost response.
  const sheet_id = `${Date.now()}-${Math.random()}`
  const askServer = (action: 'price' | 'pay') => common.post(`/standin/${action}`, { ...order, sheet_id })
  return openSheet<MockPayment | undefined>(sheet.default, { title, order, askServer })
}
