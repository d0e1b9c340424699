import { isNative } from './native'
import { isPhoneMocked, withMock } from './mockPhone'
import { toFailedPayment, payInMockSheet, type PayResult } from './wechat'

/** The one plugin that isn't to be had: whoever packs the app supplies it, under the name `Alipay`. */
interface AlipayPlugin {
  /** Hands the order to Alipay as the server gave it. `paid` is left out when Alipay itself doesn't know yet. */
  pay(order: { order: unknown }): Promise<PayResult>
}

async function payOnPhone(order: unknown): Promise<PayResult> {
  const { Capacitor, registerPlugin } = await import('@capacitor/core')
  if (!Capacitor.isPluginAvailable('Alipay')) return { paid: false, reason: '这里还没有开通支付宝，请用别的方式支付' }
  return registerPlugin<AlipayPlugin>('Alipay').pay({ order })
}

/** Pays an order that the server has prepared for Alipay. */
export async function payWithAlipay(order: unknown): Promise<PayResult> {
  if (isNative) return payOnPhone(order).catch(toFailedPayment)
  if (!isPhoneMocked) return { paid: false, reason: '请在手机App里用支付宝支付' }
  return withMock('alipay', order, async () => {
    const fields = Object.fromEntries(new URLSearchParams(String(order)))
    return (await payInMockSheet('支付宝', fields)) ? { paid: true } : { paid: false, reason: '用户取消' }
  })
}
