/*
 * Fills the order table with samples and adds paid orders to it at run time. Both go through one
 * builder, which looks up the goods, sums their prices and counts the order's time back from now.
 * The samples run from newest to oldest, so additions go to the front.
 */
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nextId, table } from '../kept.ts'
import { goodsById } from './goods.ts'
import { shopById } from './shops.ts'

/** An order as the order centre lists it. Amounts are yuan with two decimals. */
export interface Order {
  id: number
  user_id: number
  order_number: string
  /** Kind of order: 1 shop goods, 12 paid by a shop's code, 24 mall … */
  order_type: number
  /** 1 to be paid, 2 to be sent, 3 on its way, 4 to be reviewed, 5 done, 7 cancelled, 8 refunded. */
  status: number
  order_price: string
  now_money: string
  /**
   * Holds '' when the shop is not found, so test it before reading a name.
   */
  merchant_message_id: { id?: number; shop_name?: string; merchant_name?: string } | ''
  create_time: string
  [field: string]: unknown
}

const lines = (wanted: [goodsId: number, count: number][]) =>
  wanted.map(([goodsId, order_num], index) => {
    // An unknown goods id throws here, as `!` checks nothing at run time.
    const { id, good_img, good_name, good_price } = goodsById(goodsId)!
    // `id` is the position within this order, from 1; the goods' own id sits in `good_data`.
    return { id: index + 1, order_num, specification_id: '', good_data: { id, good_img, good_name, good_price } }
  })

const seller = (shopId: number) => {
  const shop = shopById(shopId)
  return shop ? { id: shop.id, shop_name: shop.merchant_name, merchant_name: shop.merchant_name } : ('' as const)
}

/**
 * A status above 1 counts as paid and fills the payment way and update time. The order number ends
 * in the id, so orders from the same minute still differ.
 */
const order = (
  id: number,
  user_id: number,
  shopId: number,
  status: number,
  hours: number,
  wanted: [goodsId: number, count: number][],
): Order => {
  const orderDetails = lines(wanted)
  // Sums in yuan and rounds only in `toFixed`; without goods the total is "0.00".
  const total = orderDetails.reduce((sum, { good_data, order_num }) => sum + good_data.good_price * order_num, 0)
  return {
    id,
    user_id,
    order_number: `QH${formatTime(hoursAgo(hours), 'YYYYMMDDhhmm')}${id}`,
    order_type: 1,
    status,
    order_price: total.toFixed(2),
    now_money: total.toFixed(2),
    discount: '',
    takefood_user: '',
    deposit: '',
    order_pay_way: status > 1 ? '余额' : '',
    create_time: formatTime(hoursAgo(hours)),
    update_time: status > 1 ? formatTime(hoursAgo(hours)) : '',
    order_message: '',
    merchant_message_id: seller(shopId),
    orderDetails,
    coupon: null,
    couponlog: null,
    refund_i: '',
    address_data: JSON.stringify({
      nickname: '林小满',
      phone: '13800000001',
      address: '青禾县桑溪镇槐树街',
      detailed_address: '20 号二楼',
    }),
    school_data: '',
  }
}

export const orders = table('orders', () => [
  order(5001, 101, 11, 1, 1, [
    [2101, 2],
    [2103, 1],
  ]),
  order(5002, 101, 11, 2, 5, [[2107, 1]]),
  order(5003, 101, 17, 3, 8, [
    [2701, 1],
    [2702, 2],
  ]),
  order(5004, 101, 14, 4, 26, [[2401, 2]]),
  order(5005, 101, 36948, 4, 30, [[2002, 1]]),
  order(5006, 101, 11, 5, 200, [[2102, 1]]),
  order(5007, 101, 15, 5, 320, [[2501, 1]]),
])

/**
 * Accepts text too: '5001' finds order 5001, while 'abc' becomes NaN and matches nothing.
 */
export const orderById = (id: unknown) => orders.find((one) => one.id === Number(id))

/** Adds an order that was paid without goods, such as money for a shop. Answers its id. */
export function addPaidOrder(user_id: number, order_type: number, shopId: number, cents: number): number {
  const id = nextId(orders)
  // Cents become yuan text: 1250 gives "12.50".
  const money = (cents / 100).toFixed(2)
  // The spread must come first, so that the fields below replace the builder's type 1, "0.00"
  // amounts and sample address.
  orders.unshift({
    ...order(id, user_id, shopId, 4, 0, []),
    order_type,
    order_price: money,
    now_money: money,
    order_pay_way: '微信',
    address_data: '',
  })
  return id
}
