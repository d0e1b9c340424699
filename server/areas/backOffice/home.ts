import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, type Area } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { payments } from '../../pay.ts'
import { orders, type Order } from '../../data/orders.ts'
import { received } from '../../data/wallets.ts'
import { collectedBy } from './bills.ts'

/** Orders as a pork shop's owner sees them, those that were paid. */
const traded = (found: Order[], page: unknown) => {
  const rows = found.flatMap(({ id, order_number, order_pay_way, now_money }) => {
    const payment = payments.find(({ orderId, paidAt }) => orderId === id && paidAt)
    return payment
      ? [{ id, order_number, order_pay_way: String(order_pay_way), pay_time: payment.paidAt, now_money }]
      : []
  })
  return ok(
    paginate(
      rows.toSorted((one, other) => other.pay_time - one.pay_time),
      page,
    ),
  )
}

/** A merchant's first page, and the money that comes in by his code. */
export const merchantHomeArea: Area = {
  merchant: {
    CollectList: requireMerchant(({ dateran }, shop) => {
      const [first = '', last = ''] = String(dateran).split(' 至 ')
      const rows = collectedBy(shop).map(({ record, payment }) => ({
        id: record.id,
        order_number: record.order_number,
        order_pay_way: record.order_pay_way,
        create_time: formatTime(payment.paidAt),
        order_price: toYuan(payment.cents),
        rate_money: toYuan(received(payment) - payment.subsidy),
      }))
      return ok(rows.filter(({ create_time }) => create_time >= first && create_time.slice(0, 10) <= last))
    }),
    getMerchantBuyOrder: requireMerchant(({ page }, { user_id }) =>
      traded(
        orders.filter((order) => order.user_id === user_id),
        page,
      ),
    ),
    getMerchantGetOrder: requireMerchant(({ page }, shop) =>
      traded(
        orders.filter(({ merchant_message_id: seller }) => seller && seller.id === shop.id),
        page,
      ),
    ),
  },
}
