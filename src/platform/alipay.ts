import { payInMockSheet } from './mockPayments'
import { isPhoneMocked, withMock } from './mockPhone'
import { isNative } from './native'
import { toFailedPayment, type PayResult } from './wechat'

/**
 * Interface of the Capacitor plugin that opens Alipay. There is no maintained public plugin, so the phone app has to
 * include its own and register it as `Alipay`.
 */
interface AlipayPlugin {
  /** Pays an order. In the result, `paid` is undefined if Alipay doesn't know yet whether the payment has succeeded. */
  pay(order: { order: unknown }): Promise<PayResult>
}

async function payInAlipayApp(order: unknown): Promise<PayResult> {
  const { Capacitor, registerPlugin } = await import('@capacitor/core')
  if (!Capacitor.isPluginAvailable('Alipay')) return { paid: false, reason: '暂不支持支付宝，请选择其他支付方式' }
  return registerPlugin<AlipayPlugin>('Alipay').pay({ order })
}

/** Opens Alipay to pay an order. `order` is the payment data that the server has prepared for Alipay. */
export async function payWithAlipay(order: unknown): Promise<PayResult> {
  if (isNative) return payInAlipayApp(order).catch(toFailedPayment)
  if (!isPhoneMocked) return { paid: false, reason: '请在手机App里用支付宝支付' }
  return withMock('alipay', order, async () => {
    // The payment data is formatted like a URL's query string.
    const orderFields = Object.fromEntries(new URLSearchParams(String(order)))
    const payment = await payInMockSheet('支付宝', orderFields)
    return payment ? { paid: true } : { paid: false, reason: '用户取消' }
  })
}
