import { payWithAlipay } from '@/platform/alipay'
import { openMiniProgram, payWithWeChat, type WxAppPayOrder } from '@/platform/wechat'
import { payInWeChatBrowser, type WxJsPayParams } from '@/platform/weChatBrowser'
import { OrderKind } from '@/records/orderKind'
import { replace, replaceUrl, createPageCheck } from '@/runtime'
import { store } from '@/store'
import { settings } from '@/common/settings'
import { showConfirm, toast } from '@/common/feedback'
import { storage } from '@/common/storage'

/** Fields that travel to the mini program as JSON text. */
const asJson = ['goods_message', 'third_address', 'goods', 'spu', 'single_coupon']

/**
 * WeChat doesn't decode the values, and the mini program may not either. Encode only the characters that would break the
 * query, so that the program can parse the JSON in both cases.
 */
const encodeReserved = (text: string) => text.replace(/[%&=?#+]/g, encodeURIComponent)

/** What follows a payment: the address of a page, or what to do; the usual result page if nothing is said. */
export type AfterPayment = string | (() => unknown)

/** The paying page gives way to the result, so that going back skips it. Whoever has left that page stays where he is. */
export async function showResult(
  here: () => boolean,
  type: number | string,
  result?: AfterPayment,
  orderId?: number | string,
) {
  if (!here()) return undefined
  if (typeof result === 'function') return result()
  if (result && ((await replaceUrl(result)) || !here())) return undefined
  // The only kind that is rated from the result page.
  const order_id = Number(type) === OrderKind.scanToPay && orderId ? orderId : undefined
  return replace('pages/publicPage/successpay', { type, order_id })
}

/**
 * Hands an order that the server has prepared to a payment outside the app. Prices and kinds are the order
 * page's business. Pages don't call it themselves: `createPayHandler` sees to it that nobody pays twice.
 */
export const $pay = {
  /** WeChat Pay; tells whether it is paid, or nothing if nobody knows. Who cancels stays where he was. */
  async wxpay(
    order: WxAppPayOrder | null | undefined,
    orderType: number | string = '',
    result?: AfterPayment,
    orderId?: number | string,
  ) {
    if (!order) {
      toast('微信支付没有准备好，请再试一次')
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
    if (paid) await showResult(isStillHere, orderType, result, orderId)
    return paid
  },

  /** WeChat Pay within WeChat's own browser; tells whether it is paid. */
  async browserPay(order: WxJsPayParams | null | undefined, orderType: number | string = '', result?: AfterPayment) {
    const isStillHere = createPageCheck()
    const { paid, reason } = order ? await payInWeChatBrowser(order) : { reason: '微信支付没有准备好，请再试一次' }
    if (paid) await showResult(isStillHere, orderType, result)
    else if (reason) toast(reason)
    return Boolean(paid)
  },

  /** Alipay, with the server's whole answer; tells whether it is paid. */
  async alipay(
    answer: { data?: unknown },
    orderType: number | string = '',
    result?: AfterPayment,
    orderId?: number | string,
  ) {
    const isStillHere = createPageCheck()
    const { paid, reason } = await payWithAlipay(answer.data)
    if (paid) await showResult(isStillHere, orderType, result, orderId)
    else await showConfirm({ content: reason || '支付没有完成', cancelText: false })
    return paid
  },

  /**
   * The operator's mini program, which prices and pays the order itself and tells nothing back. Gives back
   * whether it has opened, and "paid" where a browser plays it.
   */
  appletPay(order: Record<string, unknown>) {
    // With a login that has ended it would refuse what it takes from guests.
    const fields = { ...order, token: (store.login && storage.get('token_mobile')) || '' }
    const pairs = Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => {
        const text = asJson.includes(key) && value ? JSON.stringify(value) : String(value)
        return `${key}=${encodeReserved(text)}`
      })
    return openMiniProgram(settings.miniProgramId, `pages/pay/pay?${pairs.join('&')}`)
  },
}
