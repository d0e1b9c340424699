import { refundOrder } from '@/actions/orders'
import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Order } from '@/records/order'
import { OrderState } from '@/records/orderState'

/** Accepts or refuses a customer's request to return an order. Returns undefined if the request to the server fails. */
export function answerReturnRequest({ id, order_number, refund_i: returnRequest }: Order, isAccepted: boolean) {
  // Refunding the order also marks the return as accepted.
  if (isAccepted) return refundOrder(order_number, returnRequest?.reason, { successMessage: '已同意' })
  return submit({
    call: () => api.merchant.OrderEditor({ id, status: OrderState.refused }),
    loading: true,
    successMessage: '已拒绝',
  })
}
