import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import { submit } from '@/actions/submit'
import type { Order } from '@/records/order'
import { OrderState } from '@/records/orderState'

/** Status changes that a buyer can make. Each has a confirmation question and messages about the result. */
const statusChanges = {
  cancel: {
    status: OrderState.cancelled,
    question: '是否取消订单？',
    confirmText: '取消订单',
    successMessage: '取消订单成功',
    errorMessage: '取消失败',
  },
  receive: {
    status: OrderState.received,
    question: '是否确认收货？',
    confirmText: '确认收货',
    successMessage: '确认收货成功',
    errorMessage: '确认失败',
  },
}

/** Asks the buyer to confirm, then cancels the order or marks it as received. Returns the new status on success. */
export async function updateOrderAfterConfirmation({ id }: Order, action: keyof typeof statusChanges) {
  const { status, question, confirmText, successMessage, errorMessage } = statusChanges[action]
  if (!(await showConfirm({ title: '提示', content: question, confirmText }))) return undefined
  const call = () => api.merchant.OrderEditor({ id, status })
  const reply = await submit({ call, errorMessage, successMessage })
  return reply ? status : undefined
}

/**
 * Payment options for an order that already exists:
 *
 *     const payOrder = createPayHandler({ ...unpaidOrderOptions, order: () => ({ out_trade_no, pay_mode: 'app' }) })
 */
export const unpaidOrderOptions = {
  send: api.payment.doPay,
  weChatInApp: true,
  statusPage: 'pages/my/order/order',
} as const
