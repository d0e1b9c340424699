import { api, recordOf } from '@/api'
import { listOf } from '@/common/given'
import type { Numeric } from '@/common/same'
import { readOrder } from '@/records/order'
import { submit, type Submission } from './submit'

/**
 * One order by its id. On a page:
 *
 *     const order = useLoaded(() => loadOrder(id), { show: true })
 */
export async function loadOrder(id?: Numeric) {
  const reply = await api.user.getOrderDetail({ id })
  return { ...reply, data: listOf(recordOf(reply.data)).map(readOrder)[0] }
}

/** What the server says when it is too early. */
export const tooEarly = '客户后台通知地址错误'

/** Has the buyer paid back: `refund(order.order_number, form.reason, { done: true, next: back })` */
export const refund = (out_trade_no?: string, refund_marks?: string, more?: Partial<Submission<unknown, string>>) =>
  submit({
    ...more,
    async call() {
      const reply = await api.coupon.CZ_refund({ out_trade_no, refund_marks })
      return reply.msg === tooEarly ? { ...reply, msg: '当日交易订单无法退款!' } : reply
    },
    loading: true,
    refusedFor: 8000,
  })
