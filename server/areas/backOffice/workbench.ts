import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, type Area } from '../../area.ts'
import { byMerchant } from '../../byMerchant.ts'
import { now } from '../../kept.ts'
import { payments } from '../../pay.ts'
import { soldBy, type Order } from '../../town/orders.ts'
import type { Shop } from '../../town/shops.ts'
import { withCoupon } from '../../town/valueBuy.ts'
import { visits } from '../../town/visits.ts'

const day = (time: number) => formatTime(time, 'YYYY-MM-DD')
const isToday = (time: number) => day(time) === day(now())

const takings = (shop: Shop) =>
  payments.filter(({ shopId, paidAt, refundedAt }) => shopId === shop.id && paidAt && !refundedAt)
const yuan = (some: ReturnType<typeof takings>) =>
  some.reduce((sum, { cents, subsidy }) => sum + cents + subsidy, 0) / 100

const isDone = ({ status }: Order) => status === OrderState.received || status === OrderState.done

const days = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** What a shop has taken in and who has come, in figures. */
export const workbenchArea: Area = {
  merchant: {
    MerMoneyNum: byMerchant(({ type }, shop) =>
      ok(yuan(takings(shop).filter(({ paidAt }) => Number(type) !== 1 || isToday(paidAt)))),
    ),
    MerAccessNum: byMerchant(({ type }, shop) =>
      ok(visits.filter(({ shopId, time }) => shopId === shop.id && (Number(type) !== 1 || isToday(time))).length),
    ),
    MerOrderNum: byMerchant((_fields, shop) => ok(soldBy(shop).filter(isDone).length)),
    MerStatistics: byMerchant((_fields, shop) => {
      const today = (new Date(now() * 1000).getDay() + 6) % 7
      const on = (date: string) => takings(shop).filter(({ paidAt }) => day(paidAt) === date)
      return ok(
        days.slice(0, today + 1).map((week, at) => ({ week, num: yuan(on(day(now() - (today - at) * 86_400))) })),
      )
    }),
    OrderList: byMerchant(({ time }, shop) =>
      ok(
        soldBy(shop)
          .filter(({ create_time }) => create_time.startsWith(String(time)))
          .toSorted((one, other) => other.create_time.localeCompare(one.create_time))
          .map(withCoupon),
      ),
    ),
    MerchantAccessAdd({ merchant_message_id }) {
      visits.push({ shopId: Number(merchant_message_id), time: now() })
      return ok()
    },
  },
}
