import { isNative, phone } from './native'
import { standIn } from './standIn'
import { failed, payInSheet, type PayResult } from './wechat'

/** Pays an order that the server has prepared for Alipay. */
export async function alipayPay(order: unknown): Promise<PayResult> {
  if (isNative) return phone('alipay', { order }).catch(failed)
  return standIn('alipay', order, async () => {
    const fields = Object.fromEntries(new URLSearchParams(String(order)))
    return (await payInSheet('支付宝', fields)) ? { paid: true } : { paid: false, reason: '用户取消' }
  })
}
