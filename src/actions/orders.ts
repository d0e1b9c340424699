import { api, validateRecord } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { parseOrder } from '@/records/order'
import { submit, type SubmitOptions } from './submit'

/**
 * One order by its id. On a page:
 *
 *     const order = useAsyncData(() => loadOrder(id), { show: true })
 */
export async function loadOrder(id?: Numeric) {
  const reply = await api.user.getOrderDetail({ id })
  return { ...reply, data: arrayOrEmpty(validateRecord(reply.data)).map(parseOrder)[0] }
}

/** What the server says when it is too early. */
export const refundTooEarlyMessage = '客户后台通知地址错误'

/** Has the buyer paid back: `refund(order.order_number, form.reason, { done: true, next: back })` */
export const refundOrder = (
  out_trade_no?: string,
  refund_marks?: string,
  more?: Partial<SubmitOptions<unknown, string>>,
) =>
  submit({
    ...more,
    async call() {
      const reply = await api.coupon.CZ_refund({ out_trade_no, refund_marks })
      return reply.msg === refundTooEarlyMessage ? { ...reply, msg: '当日交易订单无法退款!' } : reply
    },
    loading: true,
    errorDuration: 8000,
  })
