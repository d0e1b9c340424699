import { common } from '@/api'
import { showConfirm, toast, toastError } from '@/common/feedback'
import { OrderKind } from '@/records/orderKind'
import { replace } from '@/runtime'
import { parseUrl } from '@/runtime/pageUrl'
import { openInBrowser } from './app'
import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'

export interface PayResult {
  /** Absent when nobody has told how it ended. */
  paid?: boolean
  reason?: string
}

/** An order that the server has prepared for WeChat. */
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

/** The user's WeChat account; nothing when he declined. */
export async function loginWithWeChat(): Promise<WeChatUser | undefined> {
  if (isNative) return (await import('./weChatApp')).loginInWeChatApp()
  if (!isPhoneMocked) return void toast('请在手机App里关联微信')
  return withMock('weChatLogin', undefined, () => ({ openid: 'browser', unionId: 'browser', nickName: '微信用户' }))
}

/**
 * Opens a page of a WeChat mini program, by the program's account; tells whether it has opened. The one that a browser plays
 * also says when something was paid there.
 */
export async function openMiniProgram(account: string, path: string): Promise<boolean | 'paid'> {
  if (isNative) return (await import('./weChatApp')).launchMiniProgram(account, path)
  if (!isPhoneMocked) {
    toast('微信小程序打开失败')
    return false
  }
  const ended = await withMock('miniProgram', { account, path }, async () => {
    const { path: page, query } = parseUrl(path)
    if (page !== 'pages/pay/pay') {
      await showConfirm({ title: '微信小程序', content: `${account}\n${path}`, cancelText: false })
      return 'cancelled'
    }
    const paid = await payInMockSheet('微信小程序', query)
    if (!paid) return 'cancelled'
    // The real program shows the result itself; here the app's own page does. Money for a shop comes without
    // its kind, without an order and for no card; whoever is signed in can rate the shop at once. Doors are rated later.
    const { order_type, orderid, school_type, payment_order, order_number, token } = query
    const toShop = !(order_type || orderid || school_type || payment_order || order_number)
    const result = toShop ? { type: OrderKind.scanToPay, order_id: token && paid.order_id } : { type: order_type }
    // Who has ordered a meal wants to see where it is.
    if (Number(order_type) === OrderKind.takeaway) void replace('pages/wmall/my/list/list')
    else void replace('pages/publicPage/successpay', result)
    return 'paid'
  })
  return ended === 'paid' ? ended : true
}

/** Opens the chat with customer service in WeChat, to which its page leads. */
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
  return withMock('weChatPay', order, async () => ({
    paid: Boolean(await payInMockSheet('微信支付', { ...order })),
  }))
}

export const toFailedPayment = (error: unknown): PayResult => ({
  paid: false,
  reason: error instanceof Error ? error.message : JSON.stringify(error),
})

/** What the local server has booked. */
export interface MockPayment {
  order_id: number
}

/** Another app takes a moment to open; a second tap still falls on the page that opened it. */
const openingTime = 500

/** Shows an order in the place of a payment app; the local server books it when it is paid. */
export async function payInMockSheet(title: string, order: Record<string, unknown>): Promise<MockPayment | undefined> {
  await new Promise((resolve) => setTimeout(resolve, openingTime))
  const [{ openSheet }, sheet] = await Promise.all([import('./openSheet'), import('./sheets/MockPaymentSheet.vue')])
  // Whoever got no answer taps again on the same sheet, and pays once all the same.
  const sheet_id = `${Date.now()}-${Math.random()}`
  const askServer = (what: 'price' | 'pay') => common.post(`/standin/${what}`, { ...order, sheet_id })
  return openSheet<MockPayment | undefined>(sheet.default, { title, order, askServer })
}
