import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, type Area } from '../../area.ts'
import { getOrdersSoldBy, orders, type Order } from '../../data/orders.ts'
import { getCreditedCents } from '../../data/wallets.ts'
import { payments } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { getQrCodeBills } from './bills.ts'

/** Returns a reply with one page of the paid orders in `allOrders`, sorted by payment time with the latest first. */
function createPaidOrdersReply(allOrders: Order[], page: unknown) {
  const paidOrders = allOrders.flatMap((order) => {
    const payment = payments.find(({ orderId, paidAt }) => orderId === order.id && paidAt)
    // Leave out unpaid orders.
    if (!payment) return []
    const { id, order_number, order_pay_way, now_money } = order
    return [{ id, order_number, order_pay_way: String(order_pay_way), pay_time: payment.paidAt, now_money }]
  })
  const latestPaymentFirst = paidOrders.toSorted((order, other) => other.pay_time - order.pay_time)
  return ok(paginate(latestPaymentFirst, page))
}

/** API methods for the payments that a shop receives by QR code, and for the orders of pork shops. */
export const merchantHomeArea: Area = {
  merchant: {
    CollectList: requireMerchant(({ dateran }, shop) => {
      // The app sends a date range in one field: "2019-11-25 至 2026-12-24".
      const [firstDate = '', lastDate = ''] = String(dateran).split(' 至 ')
      const collections = getQrCodeBills(shop).map(({ record, payment }) => ({
        id: record.id,
        order_number: record.order_number,
        order_pay_way: record.order_pay_way,
        create_time: formatTime(payment.paidAt),
        order_price: toYuan(payment.cents),
        rate_money: toYuan(getCreditedCents(payment) - payment.subsidy),
      }))
      const isInDateRange = ({ create_time }: { create_time: string }) => {
        const date = create_time.slice(0, 10)
        return date >= firstDate && date <= lastDate
      }
      return ok(collections.filter(isInDateRange))
    }),
    getMerchantBuyOrder: requireMerchant(({ page }, shop) => {
      const ordersByMerchant = orders.filter(({ user_id }) => user_id === shop.user_id)
      return createPaidOrdersReply(ordersByMerchant, page)
    }),
    getMerchantGetOrder: requireMerchant(({ page }, shop) => createPaidOrdersReply(getOrdersSoldBy(shop), page)),
  },
}
