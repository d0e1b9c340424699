import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { notifyAboutPayment } from './notices.ts'
import { findOrderById } from './orders.ts'
import { findPersonById, type Person } from './people.ts'

/** Money that a user earns when somebody buys a product that the user has shared. Amounts are in yuan. */
interface Commission {
  id: number
  /** ID of the user who shared the product and earns the commission. */
  user_id: number
  /** ID of the user who bought the product. */
  buyer: number
  /** Undefined for sample commissions, because they have no order. */
  order_id?: number
  order_number: string
  pay_time: number
  create_time: string
  status: number
  goods_name: string
  earned: string
  /** Price of the order. */
  price: string
}

type CommissionSample = [
  hoursSincePayment: number,
  buyer: number,
  earnedYuan: number,
  goods_name: string,
  priceInYuan: number,
  status: number,
]
const samples: CommissionSample[] = [
  [20, 108, 14.2, '现碾新米10斤装', 142, OrderState.sent],
  [75, 105, 6.8, '菜籽油5L', 68, OrderState.done],
  [200, 103, 2.5, '土蜂蜜250g', 25, OrderState.done],
  [410, 107, 10, '年货礼盒', 100, OrderState.done],
]

/** The commissions of all users, newest first. */
const commissions = table('commissions', () =>
  samples.map(([hoursSincePayment, buyer, earnedYuan, goods_name, priceInYuan, status], index): Commission => {
    const pay_time = hoursAgo(hoursSincePayment)
    return {
      id: index + 1,
      user_id: 101,
      buyer,
      order_number: `QHFX26120${index + 1}`,
      pay_time,
      create_time: formatTime(pay_time),
      status,
      goods_name,
      earned: toYuan(earnedYuan * 100),
      price: toYuan(priceInYuan * 100),
    }
  }),
)

export const getCommissions = (me: Person) => commissions.filter(({ user_id }) => user_id === me.id)

/** Pays the commission for an order to the user who shared the product. Users earn nothing on their own orders. */
export function payCommission(sharerId: unknown, orderId: number, goods_name: string, cents: number) {
  const sharer = findPersonById(sharerId)
  const order = findOrderById(orderId)!
  if (!sharer || sharer.id === order.user_id || cents <= 0) return
  sharer.cents += cents
  const earned = toYuan(cents)
  commissions.unshift({
    id: nextId(),
    user_id: sharer.id,
    buyer: order.user_id,
    order_id: orderId,
    order_number: order.order_number,
    pay_time: nowInSeconds(),
    create_time: order.create_time,
    status: order.status,
    goods_name,
    earned,
    price: order.order_price,
  })
  const commissionPage = `/pages/my/check/share_detail?order_number=${order.order_number}`
  notifyAboutPayment(sharer.id, `分销收益 ${earned} 元`, commissionPage)
}

/** Deducts the commission for a refunded order from the balance of the user who earned it. */
export function takeBackCommission(orderId: number) {
  const index = commissions.findIndex(({ order_id }) => order_id === orderId)
  if (index < 0) return
  const { user_id: sharerId, earned: earnedYuan } = commissions[index]!
  commissions.splice(index, 1)
  const sharer = findPersonById(sharerId)
  if (sharer) sharer.cents -= toCents(earnedYuan)
  notifyAboutPayment(sharerId, `买家退款，分销收益 ${earnedYuan} 元收回`, '/pages/my/commission/commission')
}
