import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, type Area } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nowInSeconds } from '../../tables.ts'
import { payments } from '../../pay.ts'
import { getOrdersSoldBy, type Order } from '../../data/orders.ts'
import type { Shop } from '../../data/shops.ts'
import { addCouponToOrder } from '../../data/valueBuy.ts'
import { visits } from '../../data/visits.ts'

const formatDay = (time: number) => formatTime(time, 'YYYY-MM-DD')
const isToday = (time: number) => formatDay(time) === formatDay(nowInSeconds())

/** Whether a time belongs to the period that the app requests: today if `type` is 1, and any time otherwise. */
const isInRequestedPeriod = (type: unknown, time: number) => Number(type) !== 1 || isToday(time)

const getShopPayments = (shop: Shop) =>
  payments.filter(({ shopId, paidAt, refundedAt }) => shopId === shop.id && paidAt && !refundedAt)

/** Returns the sum of payments in yuan, including the city's subsidies. */
function sumPaymentsInYuan(shopPayments: ReturnType<typeof getShopPayments>) {
  const totalCents = shopPayments.reduce((sum, { cents, subsidy }) => sum + cents + subsidy, 0)
  return totalCents / 100
}

const isCompleted = ({ status }: Order) => status === OrderState.received || status === OrderState.done

const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** Returns the shop's income for each day of this week, from Monday until today. */
function getIncomeThisWeek(shop: Shop) {
  const now = nowInSeconds()
  // `getDay` starts the week on Sunday, but the statistics start on Monday.
  const daysSinceMonday = (new Date(now * 1000).getDay() + 6) % 7
  return weekdays.slice(0, daysSinceMonday + 1).map((week, index) => {
    const date = formatDay(now - (daysSinceMonday - index) * 86_400)
    const paymentsOnDate = getShopPayments(shop).filter(({ paidAt }) => formatDay(paidAt) === date)
    return { week, num: sumPaymentsInYuan(paymentsOnDate) }
  })
}

/** API methods for a shop's statistics: income, visitors and orders. */
export const workbenchArea: Area = {
  merchant: {
    MerMoneyNum: requireMerchant(({ type }, shop) => {
      const paymentsInPeriod = getShopPayments(shop).filter(({ paidAt }) => isInRequestedPeriod(type, paidAt))
      return ok(sumPaymentsInYuan(paymentsInPeriod))
    }),
    MerAccessNum: requireMerchant(({ type }, shop) => {
      const shopVisits = visits.filter(({ shopId }) => shopId === shop.id)
      return ok(shopVisits.filter(({ time }) => isInRequestedPeriod(type, time)).length)
    }),
    MerOrderNum: requireMerchant((_fields, shop) => ok(getOrdersSoldBy(shop).filter(isCompleted).length)),
    MerStatistics: requireMerchant((_fields, shop) => ok(getIncomeThisWeek(shop))),
    OrderList: requireMerchant(({ time: month }, shop) => {
      const ordersInMonth = getOrdersSoldBy(shop).filter(({ create_time }) => create_time.startsWith(String(month)))
      const newestFirst = ordersInMonth.toSorted((order, other) => other.create_time.localeCompare(order.create_time))
      return ok(newestFirst.map(addCouponToOrder))
    }),
    MerchantAccessAdd({ merchant_message_id }) {
      visits.push({ shopId: Number(merchant_message_id), time: nowInSeconds() })
      return ok()
    },
  },
}
