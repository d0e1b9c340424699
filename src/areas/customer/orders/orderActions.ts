import { api } from '@/api'
import { showConfirm } from '@/common/feedback'
import type { AfterPayment } from '@/actions/pay'
import { createPayHandler } from '@/actions/createPayHandler'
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
export async function confirmAndUpdateOrder({ id }: Order, action: keyof typeof statusChanges) {
  const { status, question, confirmText, successMessage, errorMessage } = statusChanges[action]
  if (!(await showConfirm({ title: '提示', content: question, confirmText }))) return undefined
  const call = () => api.merchant.OrderEditor({ id, status })
  const reply = await submit({ call, errorMessage, successMessage })
  return reply ? status : undefined
}

/**
 * Creates the payment handler for an order that already exists. `getOrder` returns the request params for the payment.
 *
 *     const payOrder = createOrderPayHandler(() => ({ out_trade_no: order.order_number }), resultPageUrl)
 */
export const createOrderPayHandler = (
  getOrder: () => Record<string, unknown> | undefined,
  next: AfterPayment,
  getOrderNumber?: () => string | undefined,
) =>
  createPayHandler({
    order: getOrder,
    orderNumber: getOrderNumber,
    send: api.payment.doPay,
    weChatInApp: true,
    next,
    statusPage: 'pages/my/order/order',
  })
