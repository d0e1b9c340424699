/*
 * Lists a user's orders, takes payments and reviews for them, and moves them from state to state.
 * An order's numeric `status` decides what is possible: payment takes it from 1 to 2, and
 * `OrderEditor` makes the other changes according to two tables, one for the buyer and one for the
 * seller. Payment runs through `doPay`, which calls `pay` with an order type; the handlers
 * registered here serve type 0, the default.
 */
import { toCents } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { ok, paged, refuse, signedIn, type Area, type Fields } from '../area.ts'
import { nextId, now, table } from '../kept.ts'
import { pay, payable } from '../pay.ts'
import { orderById, orders } from '../town/orders.ts'
import { shopById, shopOf } from '../town/shops.ts'
import type { Person } from '../town/people.ts'

interface Review {
  id: number
  user_id: number
  order_id: number
  merchant_message_id: number
  discuss_star: number
  discuss_content: string
  create_time: string
}
export const reviews = table('reviews', (): Review[] => [])

/**
 * Returns undefined for someone else's order as well as for an unknown id, so callers need one
 * check for both.
 */
const mine = (id: unknown, me: Person) => {
  const order = orderById(id)
  return order?.user_id === me.id ? order : undefined
}

/** An order that waits for its payment, by its number. */
const waiting = ({ out_trade_no }: Fields, me: Person) =>
  orders.find((order) => order.order_number === out_trade_no && order.user_id === me.id && order.status === 1)

const placedOrder = 0
payable(placedOrder, {
  // Returns the price in cents as a number, or an error message as a string if no unpaid order of
  // this user has the number.
  price(fields, me) {
    const order = waiting(fields, me)
    return order ? toCents(order.order_price) : '订单不用付款'
  },
  paid(fields, me) {
    // The `!` relies on `price` having found the same order. Once the status is 2, `waiting` no
    // longer finds it, so it can't be paid again.
    const order = waiting(fields, me)!
    Object.assign(order, { status: 2, order_pay_way: '微信', update_time: formatTime(now()) })
    return order.id
  },
})

/** Steps that the buyer takes, from one state of an order to the next; the others are the merchant's. */
const buyerSteps: Record<number, number[]> = { 4: [3], 5: [4], 7: [1] }
/**
 * Keys are the new states and values the states they can be reached from: 8: [2, 6] lets the
 * seller move an order to 8 from 2 or 6.
 */
const sellerSteps: Record<number, number[]> = { 3: [2], 8: [2, 6], 9: [6] }

export const orderArea: Area = {
  user: {
    getOrderList: signedIn(({ page, status }, { me }) => {
      // The filter "to be sent" has the number 1.
      const wanted = Number(status) === 1 ? [1, 2] : [Number(status)]
      // A missing status or 0 turns the filter off, and all of the user's orders are listed.
      const own = orders.filter(
        (order) => order.user_id === me.id && (!Number(status) || wanted.includes(order.status)),
      )
      return ok(paged(own, page, 15))
    }),
    getOrderDetail: signedIn(({ id }, { me }) => {
      const order = mine(id, me)
      return order ? ok([order]) : refuse('没有找到订单')
    }),
    AddOrderDiscuss: signedIn((fields, { me }) => {
      const { order_id, merchant_message_id, discuss_star, discuss_content } = fields
      // A review without an order skips this check. With one, the order must be the user's own and
      // in state 4; an order that isn't found gives undefined and is refused too.
      if (order_id && mine(order_id, me)?.status !== 4) return refuse('这个订单不能评价')
      // Phrased as a negated range so that text is refused as well: it becomes NaN, which fails
      // both comparisons.
      if (!(Number(discuss_star) >= 1 && Number(discuss_star) <= 5) || !discuss_content) return refuse('请写下评价')
      reviews.push({
        id: nextId(reviews),
        user_id: me.id,
        order_id: Number(order_id) || 0,
        merchant_message_id: Number(merchant_message_id) || 0,
        discuss_star: Number(discuss_star),
        discuss_content: String(discuss_content),
        create_time: formatTime(now()),
      })
      return ok(null, '评价成功')
    }),
    OrderDiscussNum: signedIn((_fields, { me }) => ok(reviews.filter(({ user_id }) => user_id === me.id).length)),
  },
  merchant: {
    OrderEditor: signedIn(({ id, status }, { me }) => {
      const order = orderById(id)
      const shop = shopById(order?.merchant_message_id && order.merchant_message_id.id)
      const isBuyer = order?.user_id === me.id
      // The check of `shop` matters for users without a shop: two undefined values would count as
      // equal and let them through.
      if (!order || (!isBuyer && (!shop || shopOf(me.id) !== shop))) return refuse('没有找到订单')
      const steps = isBuyer ? buyerSteps : sellerSteps
      // A new state without an entry is refused, and so is a repeated step: after 2 to 3, asking
      // for 3 again fails because 3 is reached from 2 alone.
      if (!steps[Number(status)]?.includes(order.status)) return refuse('订单状态已经变了，请刷新')
      order.status = Number(status)
      return ok()
    }),
  },
  payment: {
    doPay: signedIn((fields, { me }) => pay(me, Number(fields.order_type ?? placedOrder), fields, fields.pay_password)),
  },
}
