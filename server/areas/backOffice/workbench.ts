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

const day = (time: number) => formatTime(time, 'YYYY-MM-DD')
const isToday = (time: number) => day(time) === day(nowInSeconds())

const takings = (shop: Shop) =>
  payments.filter(({ shopId, paidAt, refundedAt }) => shopId === shop.id && paidAt && !refundedAt)
const yuan = (some: ReturnType<typeof takings>) =>
  some.reduce((sum, { cents, subsidy }) => sum + cents + subsidy, 0) / 100

const isDone = ({ status }: Order) => status === OrderState.received || status === OrderState.done

const days = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** What a shop has taken in and who has come, in figures. */
export const workbenchArea: Area = {
  merchant: {
    MerMoneyNum: requireMerchant(({ type }, shop) =>
      ok(yuan(takings(shop).filter(({ paidAt }) => Number(type) !== 1 || isToday(paidAt)))),
    ),
    MerAccessNum: requireMerchant(({ type }, shop) =>
      ok(visits.filter(({ shopId, time }) => shopId === shop.id && (Number(type) !== 1 || isToday(time))).length),
    ),
    MerOrderNum: requireMerchant((_fields, shop) => ok(getOrdersSoldBy(shop).filter(isDone).length)),
    MerStatistics: requireMerchant((_fields, shop) => {
      const today = (new Date(nowInSeconds() * 1000).getDay() + 6) % 7
      const on = (date: string) => takings(shop).filter(({ paidAt }) => day(paidAt) === date)
      return ok(
        days
          .slice(0, today + 1)
          .map((week, at) => ({ week, num: yuan(on(day(nowInSeconds() - (today - at) * 86_400))) })),
      )
    }),
    OrderList: requireMerchant(({ time }, shop) =>
      ok(
        getOrdersSoldBy(shop)
          .filter(({ create_time }) => create_time.startsWith(String(time)))
          .toSorted((one, other) => other.create_time.localeCompare(one.create_time))
          .map(addCouponToOrder),
      ),
    ),
    MerchantAccessAdd({ merchant_message_id }) {
      visits.push({ shopId: Number(merchant_message_id), time: nowInSeconds() })
      return ok()
    },
  },
}
