import { alipayPay } from '@/platform/alipay'
import { openMiniProgram, weChatPay } from '@/platform/wechat'
import { replace, replaceUrl } from '@/runtime'
import { settings } from '@/common/settings'
import { confirm } from '@/common/feedback'
import { storage } from '@/common/storage'

/** Fields that travel to the mini program as JSON text. */
const asJson = ['goods_message', 'third_address', 'goods', 'spu', 'single_coupon']
/** Paying a shop by its code: the only kind that is rated from the result page. */
const scanToPay = 12

/** The paying page gives way to the result, so that going back skips it. */
function showResult(orderType: number | string, result?: string, orderId?: number | string) {
  if (result) return replaceUrl(result)
  const order_id = Number(orderType) === scanToPay && orderId ? orderId : undefined
  return replace('pages/publicPage/successpay', { type: orderType, order_id })
}

/** Pays an order that the server has prepared, and tells whether it is paid; the page stays. */
export async function payInWeChat(order: Record<string, any>) {
  const { appid, noncestr, prepayid, partnerid, timestamp, sign } = order
  const { paid } = await weChatPay({
    appid,
    noncestr,
    package: order.package,
    prepayid,
    partnerid,
    timestamp: Number(timestamp),
    sign,
  })
  return paid
}

/**
 * Hands an order that the server has prepared to a payment outside the app. `result` is the address
 * of the page to land on, if not the usual one. Prices and kinds are the order page's business.
 */
export const $pay = {
  /** WeChat Pay. Who cancels stays where he was. */
  async wxpay(
    order: Record<string, any> = {},
    orderType: number | string = '',
    result?: string,
    orderId?: number | string,
  ) {
    if (await payInWeChat(order)) await showResult(orderType, result, orderId)
  },

  /** Alipay, with the server's whole answer. */
  async alipay(
    answer: { data?: unknown },
    orderType: number | string = '',
    result?: string,
    orderId?: number | string,
  ) {
    const { paid, reason } = await alipayPay(answer.data)
    if (paid) await showResult(orderType, result, orderId)
    else await confirm({ content: reason || '支付没有完成', cancel: false })
  },

  /** The operator's mini program, which prices and pays the order itself and tells nothing back. */
  appletPay(order: Record<string, unknown>) {
    const fields = { ...order, token: storage.get('token_mobile') ?? '' }
    const pairs = Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => {
        const text = asJson.includes(key) && value ? JSON.stringify(value) : String(value)
        return `${key}=${encodeURIComponent(text)}`
      })
    return openMiniProgram(settings.miniProgram, `pages/pay/pay?${pairs.join('&')}`)
  },
}
