import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, type Area } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { refundOrder } from '../../pay.ts'
import { decideReturnRequest, getOrdersSoldBy, type Order } from '../../data/orders.ts'
import { findPersonById } from '../../data/people.ts'
import { addCouponToOrder } from '../../data/valueBuy.ts'

/** The buyer gets his money back. */
export function agreeToReturn(order: Order) {
  if (!decideReturnRequest(order, 2)) return refuse('这次退货已经处理过了')
  refundOrder(order.id)
  return ok(null, '退款成功')
}

/** What a shop has sold, for its owner. */
export const shopOrderArea: Area = {
  user: {
    getMerchantOrderList: requireMerchant(({ page, status, mobile }, shop) => {
      const found = getOrdersSoldBy(shop)
        // Paid at the counter: that is no order to work on.
        .filter((order) => order.order_type !== OrderKind.scanToPay)
        .filter((order) => !Number(status) || order.status === Number(status))
        .filter(({ user_id }) => !mobile || findPersonById(user_id)?.mobile.includes(String(mobile)))
        .toSorted((one, other) => other.create_time.localeCompare(one.create_time))
      return ok(paginate(found, page, 15).map(addCouponToOrder))
    }),
  },
}
