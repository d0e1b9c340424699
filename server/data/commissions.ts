import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { notifyAboutPayment } from './notices.ts'
import { findOrderById } from './orders.ts'
import { findPersonById, type Person } from './people.ts'

/** Money that a user has earned because somebody bought a product that the user had shared. Amounts are in yuan. */
interface Commission {
  id: number
  /** The user who shared the product. */
  user_id: number
  /** ID of the user who bought the product. */
  buyer: number
  /** Undefined for sample commissions, which have no order. */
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

/** All commissions, beginning with the newest. */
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

/** Pays a commission to the user who shared the product of an order. Users earn nothing for their own orders. */
export function payCommission(sharerId: unknown, orderId: number, goods_name: string, cents: number) {
  const sharer = findPersonById(sharerId)
  const order = findOrderById(orderId)!
  if (!sharer || sharer.id === order.user_id || cents <= 0) return
  sharer.cents += cents
  const earned = toYuan(cents)
  commissions.unshift({
    id: nextId(commissions),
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

/** Takes back the commission for an order that has been refunded. */
export function takeBackCommission(orderId: number) {
  const index = commissions.findIndex(({ order_id }) => order_id === orderId)
  if (index < 0) return
  const { user_id, earned } = commissions[index]!
  commissions.splice(index, 1)
  const sharer = findPersonById(user_id)
  if (sharer) sharer.cents -= toCents(earned)
  notifyAboutPayment(user_id, `买家退款，分销收益 ${earned} 元收回`, '/pages/my/commission/commission')
}
