import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, type Area } from '../../area.ts'
import { getOrdersSoldBy, type Order } from '../../data/orders.ts'
import type { Shop } from '../../data/shops.ts'
import { toOrderWithCoupon } from '../../data/valueBuy.ts'
import { visits } from '../../data/visits.ts'
import { getTurnoverInCents, getUnrefundedShopPayments, sumCents } from '../../data/wallets.ts'
import type { Payment } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nowInSeconds } from '../../tables.ts'

const secondsPerDay = 86_400

const formatDate = (time: number) => formatTime(time, 'YYYY-MM-DD')
const isToday = (time: number) => formatDate(time) === formatDate(nowInSeconds())

/** Whether a time is in the period of the requested statistics: today for `periodType` 1, otherwise all time. */
function isInStatisticsPeriod(time: number, periodType: unknown) {
  const isLimitedToToday = Number(periodType) === 1
  if (!isLimitedToToday) return true
  return isToday(time)
}

/** Returns the shop's turnover from these payments in yuan, which is also the total in the list of all bills. */
const sumTurnoverInYuan = (shopPayments: Payment[]) => sumCents(shopPayments.map(getTurnoverInCents)) / 100

/** Whether an order is completed. Orders count as completed once the customer has received the products. */
const isOrderCompleted = ({ status }: Order) => status === OrderState.received || status === OrderState.done

const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** Returns the shop's income for each day of this week, from Monday until today. */
function getDailyIncomeThisWeek(shop: Shop) {
  const now = nowInSeconds()
  // `getDay` starts the week on Sunday, but the statistics start on Monday.
  const daysSinceMonday = (new Date(now * 1000).getDay() + 6) % 7
  const weekdaysUntilToday = weekdays.slice(0, daysSinceMonday + 1)
  return weekdaysUntilToday.map((weekday, index) => {
    const daysAgo = daysSinceMonday - index
    const date = formatDate(now - daysAgo * secondsPerDay)
    const paymentsOnDate = getUnrefundedShopPayments(shop).filter(({ paidAt }) => formatDate(paidAt) === date)
    return { week: weekday, num: sumTurnoverInYuan(paymentsOnDate) }
  })
}

/** API methods for a shop's statistics: income, visitors and orders. */
export const workbenchArea: Area = {
  merchant: {
    MerMoneyNum: requireMerchant(({ type }, shop) => {
      const paymentsInPeriod = getUnrefundedShopPayments(shop).filter(({ paidAt }) =>
        isInStatisticsPeriod(paidAt, type),
      )
      return ok(sumTurnoverInYuan(paymentsInPeriod))
    }),
    MerAccessNum: requireMerchant(({ type }, shop) => {
      const shopVisits = visits.filter(({ shopId }) => shopId === shop.id)
      return ok(shopVisits.filter(({ time }) => isInStatisticsPeriod(time, type)).length)
    }),
    MerOrderNum: requireMerchant((_fields, shop) => ok(getOrdersSoldBy(shop).filter(isOrderCompleted).length)),
    MerStatistics: requireMerchant((_fields, shop) => ok(getDailyIncomeThisWeek(shop))),
    OrderList: requireMerchant(({ time: month }, shop) => {
      const ordersInMonth = getOrdersSoldBy(shop).filter(({ create_time }) => create_time.startsWith(String(month)))
      const newestFirst = ordersInMonth.toSorted((order, other) => other.create_time.localeCompare(order.create_time))
      return ok(newestFirst.map(toOrderWithCoupon))
    }),
    MerchantAccessAdd({ merchant_message_id }) {
      visits.push({ shopId: Number(merchant_message_id), time: nowInSeconds() })
      return ok()
    },
  },
}
