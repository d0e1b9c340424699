import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paged, refuse, type Area } from '../../area.ts'
import { byMerchant } from '../../byMerchant.ts'
import { payBack } from '../../pay.ts'
import { answerReturn, soldBy, type Order } from '../../town/orders.ts'
import { personById } from '../../town/people.ts'
import { withCoupon } from '../../town/valueBuy.ts'

/** The buyer gets his money back. */
export function agreeToReturn(order: Order) {
  if (!answerReturn(order, 2)) return refuse('这次退货已经处理过了')
  payBack(order.id)
  return ok(null, '退款成功')
}

/** What a shop has sold, for its owner. */
export const shopOrderArea: Area = {
  user: {
    getMerchantOrderList: byMerchant(({ page, status, mobile }, shop) => {
      const found = soldBy(shop)
        // Paid at the counter: that is no order to work on.
        .filter((order) => order.order_type !== OrderKind.scanToPay)
        .filter((order) => !Number(status) || order.status === Number(status))
        .filter(({ user_id }) => !mobile || personById(user_id)?.mobile.includes(String(mobile)))
        .toSorted((one, other) => other.create_time.localeCompare(one.create_time))
      return ok(paged(found, page, 15).map(withCoupon))
    }),
  },
}
