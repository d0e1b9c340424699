import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { decideReturnRequest, getOrdersSoldBy, type Order } from '../../data/orders.ts'
import { findPersonById } from '../../data/people.ts'
import { toOrderWithCoupon } from '../../data/valueBuy.ts'
import { refundOrder } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'

/** Accepts a customer's request to return an order, and refunds the payment. */
export function acceptReturnAndRefund(order: Order) {
  const accepted = 2
  const isFirstDecision = decideReturnRequest(order, accepted)
  if (!isFirstDecision) return refuse('这次退货已经处理过了')
  refundOrder(order.id)
  return ok(null, '退款成功')
}

/** API methods for the orders that a merchant has received. */
export const shopOrderArea: Area = {
  user: {
    getMerchantOrderList: requireMerchant(({ page, status, mobile }, shop) => {
      const hasRequestedStatus = (order: Order) => !Number(status) || order.status === Number(status)
      const matchesPhoneSearch = ({ user_id }: Order) =>
        !mobile || findPersonById(user_id)?.mobile.includes(String(mobile))
      const requestedOrders = getOrdersSoldBy(shop)
        // Leave out payments by QR code. These customers pay at the counter, so the merchant has nothing left to do.
        .filter((order) => order.order_type !== OrderKind.scanToPay)
        .filter(hasRequestedStatus)
        .filter(matchesPhoneSearch)
        .toSorted((order, other) => other.create_time.localeCompare(order.create_time))
      return ok(paginate(requestedOrders, page, 15).map(toOrderWithCoupon))
    }),
  },
}
