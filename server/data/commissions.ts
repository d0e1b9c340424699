import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { notifyAboutPayment } from './notices.ts'
import { findOrderById } from './orders.ts'
import { findPersonById, type Person } from './people.ts'

/** What somebody earned with what he shared. Amounts are yuan. */
interface Commission {
  id: number
  user_id: number
  buyer: number
  /** None for those from before the town began. */
  order_id?: number
  order_number: string
  pay_time: number
  create_time: string
  status: number
  goods_name: string
  earned: string
  /** What the order cost. */
  price: string
}

/** The latest first. */
const commissions = table('commissions', () =>
  (
    [
      [20, 108, 14.2, '现碾新米10斤装', 142, OrderState.sent],
      [75, 105, 6.8, '菜籽油5L', 68, OrderState.done],
      [200, 103, 2.5, '土蜂蜜250g', 25, OrderState.done],
      [410, 107, 10, '年货礼盒', 100, OrderState.done],
    ] as const
  ).map(([hours, buyer, earned, goods_name, price, status], index): Commission => {
    const pay_time = hoursAgo(hours)
    return {
      id: index + 1,
      user_id: 101,
      buyer,
      order_number: `QHFX26120${index + 1}`,
      pay_time,
      create_time: formatTime(pay_time),
      status,
      goods_name,
      earned: toYuan(earned * 100),
      price: toYuan(price * 100),
    }
  }),
)
export const getCommissions = (me: Person) => commissions.filter(({ user_id }) => user_id === me.id)

/** Whoever has shared what an order consists of gets his part, unless he has bought it himself. */
export function payCommission(sharer: unknown, orderId: number, goods_name: string, cents: number) {
  const person = findPersonById(sharer)
  const { user_id: buyer, order_number, create_time, status, order_price: price } = findOrderById(orderId)!
  if (!person || person.id === buyer || cents <= 0) return
  person.cents += cents
  const earned = toYuan(cents)
  const order = { buyer, order_id: orderId, order_number, create_time, status, goods_name, price }
  commissions.unshift({ id: nextId(commissions), user_id: person.id, pay_time: nowInSeconds(), earned, ...order })
  notifyAboutPayment(person.id, `分销收益 ${earned} 元`, `/pages/my/check/share_detail?order_number=${order_number}`)
}

/** The buyer got his money back, so nothing was earned. */
export function takeBackCommission(orderId: number) {
  const at = commissions.findIndex(({ order_id }) => order_id === orderId)
  if (at < 0) return
  const [{ user_id, earned }] = commissions.splice(at, 1) as [Commission]
  const person = findPersonById(user_id)
  if (person) person.cents -= toCents(earned)
  notifyAboutPayment(user_id, `买家退款，分销收益 ${earned} 元收回`, '/pages/my/commission/commission')
}
