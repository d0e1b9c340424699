import { recordExternalChange } from '@/api/staleData'
import { showConfirm, toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import { payWithAlipay } from '@/platform/alipay'
import { openMiniProgram, payWithWeChat, type WxAppPayOrder } from '@/platform/wechat'
import { payInWeChatBrowser, type WxJsPayParams } from '@/platform/weChatBrowser'
import { OrderKind } from '@/records/orderKind'
import { replace, replaceUrl, createPageCheck } from '@/runtime'
import { store } from '@/store'

/** Fields that the mini program expects as JSON. */
const jsonFields = ['goods_message', 'third_address', 'goods', 'spu', 'single_coupon']

/**
 * Encodes only the characters that would break a query string. WeChat doesn't decode the values, and the mini program
 * may not decode them either, so all other characters of the JSON must stay as they are.
 */
const encodeReservedCharacters = (text: string) => text.replace(/[%&=?#+]/g, encodeURIComponent)

/** URL of the page to open after a payment, or a function to call instead. */
export type AfterPayment = string | (() => unknown)

/**
 * Opens `next` or the general result page after a payment. The new page replaces the payment page, so that users can't
 * go back and pay again. Does nothing if the user has already left the payment page.
 */
export async function openPageAfterPayment(
  isStillHere: () => boolean,
  orderKind: number | string,
  next?: AfterPayment,
  orderId?: number | string,
) {
  if (!isStillHere()) return undefined
  if (typeof next === 'function') return next()
  if (next) {
    const isOpen = await replaceUrl(next)
    if (isOpen || !isStillHere()) return undefined
  }
  // The result page needs the order's id only for scan-to-pay orders, because users can't rate other orders there.
  const canRate = Number(orderKind) === OrderKind.scanToPay && orderId
  return replace('pages/publicPage/successpay', { type: orderKind, order_id: canRate ? orderId : undefined })
}

/**
 * Opens a payment app for an order that the server has prepared. Don't call these methods from a page. Use
 * `createPayHandler` instead, which also prevents double payments.
 */
export const $pay = {
  /**
   * Pays with WeChat Pay and then opens the result page. Returns whether the order is paid, or undefined if WeChat
   * doesn't report the result. If the user cancels the payment, the current page stays open.
   */
  async wxpay(
    order: WxAppPayOrder | null | undefined,
    orderKind: number | string = '',
    next?: AfterPayment,
    orderId?: number | string,
  ) {
    if (!order) {
      toast('微信支付发起失败，请重试')
      return false
    }
    const isStillHere = createPageCheck()
    const { appid, noncestr, prepayid, partnerid, timestamp, sign } = order
    const { paid } = await payWithWeChat({
      appid,
      noncestr,
      package: order.package,
      prepayid,
      partnerid,
      timestamp: Number(timestamp),
      sign,
    })
    if (paid) await openPageAfterPayment(isStillHere, orderKind, next, orderId)
    return paid
  },

  /** Pays in WeChat's built-in browser and then opens the result page. Returns whether the order is paid. */
  async browserPay(order: WxJsPayParams | null | undefined, orderKind: number | string = '', next?: AfterPayment) {
    const isStillHere = createPageCheck()
    const { paid, reason } = order ? await payInWeChatBrowser(order) : { reason: '微信支付发起失败，请重试' }
    recordExternalChange()
    if (paid) await openPageAfterPayment(isStillHere, orderKind, next)
    else if (reason) toast(reason)
    return Boolean(paid)
  },

  /**
   * Pays with Alipay and then opens the result page. `reply` is the server's reply to the payment request. Returns
   * whether the order is paid, or undefined if Alipay doesn't report the result.
   */
  async alipay(
    reply: { data?: unknown },
    orderKind: number | string = '',
    next?: AfterPayment,
    orderId?: number | string,
  ) {
    const isStillHere = createPageCheck()
    const { paid, reason } = await payWithAlipay(reply.data)
    if (paid) await openPageAfterPayment(isStillHere, orderKind, next, orderId)
    else await showConfirm({ content: reason || '支付未完成', cancelText: false })
    return paid
  },

  /**
   * Opens the operator's WeChat mini program, which calculates the price and takes the payment. Returns whether the
   * mini program has opened, since it never reports the result of the payment. Only the browser mock returns "paid".
   */
  appletPay(order: Record<string, unknown>) {
    // Send the token only while the user is logged in. The mini program accepts guests, but not an expired token.
    const token = (store.login && storage.get('token_mobile')) || ''
    const fields = Object.entries({ ...order, token }).filter(([, value]) => value !== undefined && value !== null)
    const query = fields.map(([name, value]) => {
      const text = jsonFields.includes(name) && value ? JSON.stringify(value) : String(value)
      return `${name}=${encodeReservedCharacters(text)}`
    })
    return openMiniProgram(settings.miniProgramId, `pages/pay/pay?${query.join('&')}`)
  },
}
