import { api, refusal } from '@/api'
import { $Loading, toast } from '@/common/feedback'
import { listOf } from '@/common/given'
import { readOrder } from '@/records/order'

/**
 * One order by its id. On a page:
 *
 *     const order = useLoaded(() => loadOrder(id), { show: true })
 */
export async function loadOrder(id: unknown) {
  const reply = await api.user.getOrderDetail({ id })
  return { ...reply, data: listOf(reply.data).map(readOrder)[0] }
}

/** Has the buyer paid back; gives back the reply if that was done. Why not stands there long enough to be read. */
export async function refund(out_trade_no: unknown, refund_marks: unknown) {
  $Loading(true)
  const reply = await api.coupon.CZ_refund({ out_trade_no, refund_marks }).finally(() => $Loading(false))
  if (reply.code === 1) return reply
  // So the server says that it is too early.
  return void toast(reply.msg === '客户后台通知地址错误' ? '当日交易订单无法退款!' : refusal(reply), 8000)
}
