import { api, validateRecord } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { parseOrder } from '@/records/order'
import { submit, type SubmitOptions } from './submit'

/**
 * Loads an order by its id. On a page:
 *
 *     const order = useAsyncData(() => loadOrder(id), { reloadOnShow: true })
 */
export async function loadOrder(id?: Numeric) {
  const reply = await api.user.getOrderDetail({ id })
  // The server returns a list with a single order.
  const [order] = arrayOrEmpty(validateRecord(reply.data)).map(parseOrder)
  return { ...reply, data: order }
}

/** The server returns this misleading message for orders from today, which can't be refunded yet. */
export const refundTooEarlyMessage = '客户后台通知地址错误'

/**
 * Requests a refund for a paid order:
 * `refundOrder(order.order_number, form.reason, { successMessage: true, next: back })`
 */
export const refundOrder = (orderNumber?: string, reason?: string, options?: Partial<SubmitOptions<unknown, string>>) =>
  submit({
    ...options,
    async call() {
      const reply = await api.coupon.CZ_refund({ out_trade_no: orderNumber, refund_marks: reason })
      // Replace the misleading message with "Today's orders can't be refunded".
      return reply.msg === refundTooEarlyMessage ? { ...reply, msg: '当日交易订单无法退款!' } : reply
    },
    loading: true,
    errorDuration: 8000,
  })
