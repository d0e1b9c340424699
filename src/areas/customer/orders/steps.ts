import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { AfterPayment } from '@/actions/pay'
import { createPayHandler } from '@/actions/createPayHandler'
import { submit } from '@/actions/submit'
import type { Order } from '@/records/order'
import { OrderState } from '@/records/orderState'

const { cancelled, received } = OrderState
const moves = {
  cancel: { status: cancelled, question: '是否取消订单？', deed: '取消订单', done: '取消订单成功', failed: '取消失败' },
  receive: { status: received, question: '是否确认收货？', deed: '确认收货', done: '确认收货成功', failed: '确认失败' },
}

/** Cancels an order, or confirms that it has come, once the buyer has said yes. Gives back the new status. */
export async function moveOrder({ id }: Order, move: keyof typeof moves) {
  const { status, question, deed, done, failed } = moves[move]
  if (!(await showConfirm({ title: '提示', content: question, confirmText: deed }))) return undefined
  const call = () => api.merchant.OrderEditor({ id, status })
  return (await submit({ call, errorMessage: failed, successMessage: done })) && status
}

/** Pays by WeChat for an order that was placed before: `const pay = payPlaced(() => ({ out_trade_no }), result)`. */
export const payPlaced = (
  order: () => Record<string, unknown> | undefined,
  result: AfterPayment,
  number?: () => string | undefined,
) =>
  createPayHandler({
    order,
    orderNumber: number,
    send: api.payment.doPay,
    weChatInApp: true,
    next: result,
    statusPage: 'pages/my/order/order',
  })
