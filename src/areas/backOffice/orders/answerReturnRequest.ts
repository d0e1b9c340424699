import { refundOrder } from '@/actions/orders'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Order } from '@/records/order'
import { OrderState } from '@/records/orderState'
import { returnAccepted } from './orderStatus'
import { shopOrderChanges } from './shopOrderChanges'

/** Accepts or refuses a customer's request to return an order. Returns undefined if the request to the server fails. */
export async function answerReturnRequest(order: Order, isAccepted: boolean) {
  const { id, order_number, refund_i: returnRequest } = order
  if (isAccepted) {
    // Refunding the order also marks the return as accepted.
    const reply = await refundOrder(order_number, returnRequest?.reason, { successMessage: '已同意' })
    if (reply) shopOrderChanges.add(order, { refund_i: { ...returnRequest, status: returnAccepted } })
    return reply
  }
  const reply = await submit({
    call: () => api.merchant.OrderEditor({ id, status: OrderState.refused }),
    loading: true,
    successMessage: '已拒绝',
  })
  // Include the return request, although it hasn't changed. If the customer sends a new one, `shopOrderChanges` then
  // ignores this refusal, and the order shows the server's status again.
  if (reply) shopOrderChanges.add(order, { status: OrderState.refused, refund_i: returnRequest })
  return reply
}
