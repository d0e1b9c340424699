import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { getOrderCodePath, addOrder, findOrderById, type Order } from './orders.ts'
import { findShopById } from './shops.ts'

/** Classes of the coupons on sale. The first stands for all of them. */
export const allCoupons = 20002
export const couponCategories: [code: number, name: string][] = [
  [allCoupons, '推荐'],
  [20003, '早点'],
  [20004, '小炒'],
  [20005, '面馆'],
  [20006, '粮油'],
  [20007, '水果'],
  [20008, '鲜肉'],
  [20009, '家政'],
  [20010, '拍照'],
  [20011, '理发'],
]

const inMonths = (months: number) => hoursAgo(-months * 30 * 24)
/** What the set meals hold, by their ids: in groups, each thing with its number and what it costs by itself. */
const meals: Record<number, string> = {
  732: '主食|油条两根*2.4,肉包两个*2.6#饮品|豆浆两杯*2.4',
  735: '主食|牛肉面两碗*2.37',
  738: '主食|米糕两份*2.12#饮品|豆浆两杯*2.6',
  740: '热菜|回锅肉*1.48,水煮鱼*1.68,麻婆豆腐*1.24#汤和主食|番茄蛋汤*1.24,米饭四碗*4.16',
  743: '主食|油条*1.2#饮品|豆浆*1.4',
}

/** A coupon that a merchant sells; without an amount that it takes off it is a set meal. Amounts are yuan. */
const onSale = (
  id: number,
  merchant_id: number,
  classify: number,
  coupon_title: string,
  price: number,
  [drawing, tint]: Parameters<typeof getPicturePath>,
  off?: [discount: number, full_money: number],
) => ({
  id,
  merchant_id,
  classify,
  coupon_img: getPicturePath(drawing, tint),
  swiper_img: [getPicturePath(drawing, tint), getPicturePath('ticket', 'red')].join(','),
  coupon_title,
  coupon_describe: off ? `满 ${off[1]} 元可用` : '到店出示，当场做',
  price: price.toFixed(2),
  /** What a set meal costs without the coupon. */
  discount: off?.[0] ?? Math.ceil(price * 1.4),
  full_money: off?.[1] ?? 0,
  /** 1 takes money off, 2 a set meal. */
  red_packet_type: off ? 1 : 2,
  coupon_content: meals[id] ?? '',
  detail: '<p>买后三十天内有效。</p><p>到店先说一声有券，店家好备料。</p>',
  use_time: off ? '' : '每天 6:00 到 20:00',
  use_rule: '一桌用一张#不和店里别的活动一起用',
  overdue_time: inMonths(1),
  buy_num: 5,
  is_share: id % 2,
  share_scale: 10,
  num: 200,
  surplus: 126 - (id % 7) * 9,
  stock: 74 + (id % 7) * 9,
})

export const couponsOnSale = table('couponsOnSale', () => [
  onSale(731, 11, 20006, '粮油 20 元券', 16, ['ear-of-corn', 'amber'], [20, 59]),
  onSale(732, 14, 20003, '早点双人套餐', 9.9, ['steaming-bowl', 'red']),
  onSale(733, 17, 20007, '水果 10 元券', 8, ['red-apple', 'green'], [10, 30]),
  onSale(734, 25, 20004, '小炒 30 元券', 22, ['shallow-pan-of-food', 'amber'], [30, 100]),
  onSale(735, 26, 20005, '两碗牛肉面', 26, ['steaming-bowl', 'amber']),
  onSale(736, 22, 20007, '蔬菜 5 元券', 3.5, ['leafy-green', 'green'], [5, 20]),
  // Paid in the app itself.
  {
    ...onSale(737, 11, 20006, '新米尝鲜 10 元券', 6, ['cooked-rice', 'sand'], [10, 0]),
    coupon_describe: '到店报券号',
    red_packet_type: 0,
  },
  onSale(738, 11, 20006, '米糕豆浆双人餐', 12.5, ['rice-cracker', 'sand']),
  onSale(739, 11, 20006, '菜籽油 15 元券', 12, ['jar', 'amber'], [15, 80]),
  onSale(740, 25, 20004, '四人小炒套餐', 128, ['pot-of-food', 'red']),
  onSale(741, 25, 20004, '宵夜 10 元券', 6, ['beer-mug', 'amber'], [10, 40]),
  onSale(742, 26, 20005, '面馆 5 元券', 3, ['steaming-bowl', 'sand'], [5, 15]),
  onSale(743, 14, 20003, '豆浆油条一份', 3.8, ['glass-of-milk', 'sand']),
  onSale(744, 23, 20008, '鲜肉 20 元券', 17, ['cut-of-meat', 'red'], [20, 100]),
  onSale(745, 24, 20008, '河鱼 15 元券', 12, ['fish', 'blue'], [15, 60]),
  onSale(746, 29, 20009, '保洁 50 元券', 39, ['broom', 'teal'], [50, 200]),
  onSale(747, 37, 20010, '全家福 80 元券', 60, ['camera', 'pink'], [80, 300]),
  onSale(748, 15, 20011, '洗剪吹 10 元券', 8, ['scissors', 'violet'], [10, 35]),
])
type OnSale = (typeof couponsOnSale)[number]

export const addMerchantToCoupon = (coupon: OnSale) => {
  const { id, shop_name, merchant_name, merchant_img, merchant_address, merchant_phone } = findShopById(
    coupon.merchant_id,
  )!
  return { ...coupon, merchant: { id, shop_name, merchant_name, merchant_img, merchant_address, merchant_phone } }
}

/** A coupon that somebody has bought, as it was then. */
function bought(id: number, user_id: number, order_id: number, coupon: OnSale) {
  const { merchant_id, coupon_title, coupon_describe, coupon_img, coupon_content } = coupon
  const { price, discount, full_money, red_packet_type } = coupon
  return {
    id,
    user_id,
    coupon_id: coupon.id,
    order_id,
    merchant_id,
    coupon_title,
    coupon_describe,
    coupon_img,
    coupon_content,
    price,
    discount,
    full_money,
    red_packet_type,
    overdue_time: inMonths(1),
    /** 0 unused, 1 used, 4 expired or paid back. */
    status: 0,
    /** What it was paid with last, where that was an order. */
    used_order: 0,
    /** People read out its last eight signs, so these are its own. */
    code: `QH${formatTime(nowInSeconds(), 'MMDD')}${String(order_id).padStart(4, '0')}`,
    code_url: getOrderCodePath({ order_type: OrderKind.coupon, order_id }),
  }
}
type Coupon = ReturnType<typeof bought>

export const coupons = table('coupons', () => {
  const [oil, cake, trial] = [731, 738, 737].map((id) => couponsOnSale.find((one) => one.id === id)!)
  const own = (id: number, order: number, coupon: OnSale, more: Partial<Coupon>) => ({
    ...bought(id, 101, order, coupon),
    ...more,
  })
  return [
    own(701, 5021, oil!, { coupon_title: '满 59 减 8', discount: 8, full_money: 59, price: '5.00' }),
    own(702, 5022, oil!, { coupon_title: '满 20 减 2', discount: 2, full_money: 20, price: '1.00' }),
    own(703, 5020, cake!, {
      coupon_title: '早起一份米糕',
      coupon_content: '主食|米糕*1.6',
      discount: 6,
      price: '4.50',
    }),
    own(704, 5023, oil!, { status: 1, used_order: 5006 }),
    own(705, 5024, cake!, { status: 4, overdue_time: hoursAgo(900) }),
    own(706, 5010, trial!, { coupon_title: '满100元可用的代金券', discount: 100, full_money: 100, price: '88.00' }),
  ]
})

/** From now on the coupon is his, at the price that he has paid; a gift had none. Answers the order that it came with. */
export function giveCoupon(user_id: number, coupon: OnSale, cents = 0) {
  const { id: coupon_id, merchant_id: shopId } = coupon
  const order = addOrder(user_id, { order_type: OrderKind.coupon, cents, status: OrderState.sent, shopId, coupon_id })
  coupons.push(bought(nextId(coupons), user_id, order, { ...coupon, price: toYuan(cents) }))
  return order
}

/** An order as people see it: with the coupon that it bought, which may have been used since. */
export function addCouponToOrder(order: Order) {
  const held = coupons.find((one) => one.order_id === order.id)
  if (!held) return order
  const { id, coupon_id, code, code_url, status, user_id, order_id, ...coupon } = held
  return { ...order, coupon_id, coupon, couponlog: { id, code, code_url, status, coupon } }
}

/** The same for the shop that has sold it: its page names what stands in the lines. */
export function addSoldCouponToOrder(order: Order) {
  const held = coupons.find((one) => one.order_id === order.id)
  if (!held) return order
  const good_data = { good_name: held.coupon_title, good_img: held.coupon_img }
  return { ...addCouponToOrder(order), orderDetails: [{ good_data, price: order.order_price, order_num: 1 }] }
}

/** Used, for an order or by itself; what bought it is no longer waiting for that. */
export function redeemCoupon(held: Coupon, used_order = 0) {
  Object.assign(held, { status: 1, used_order })
  const order = findOrderById(held.order_id)
  if (order?.status === OrderState.sent) order.status = OrderState.received
}

export const getCouponOrderNumber = ({ order_id }: Coupon) => findOrderById(order_id)?.order_number ?? ''

/**
 * A voucher of the city: 1 money back from a big supermarket, 2 won in the draw, above 2 for shops of that class.
 * Amounts are yuan.
 */
const voucher = (
  id: number,
  user_id: number,
  consume_type: number,
  [off, from]: [number, number],
  status = 0,
  months = 1,
) => ({
  id,
  user_id,
  consume_type,
  consume_money: off,
  consume_full_money: from,
  consume_bigtype: consume_type === 1 ? '大型商超' : '餐饮消费',
  over_time: inMonths(months),
  /** 0 unused, 1 used, 4 expired. */
  status,
  /** The id of the phone that won it, which alone pays with it. Here it is the browser that plays a phone. */
  user_cid: 'browser',
  code: `CQ${82610000 + id * 37}`,
  code_url: getOrderCodePath({ order_type: 0, order_id: id, user_id, code: `CQ${82610000 + id * 37}` }),
})

export const vouchers = table('vouchers', () => [
  voucher(751, 101, 2, [10, 50]),
  voucher(752, 101, 1, [20, 100]),
  voucher(753, 101, 1, [50, 300], 1),
  voucher(754, 101, 2, [10, 50], 1),
  voucher(755, 101, 2, [20, 100], 4, -1),
  // Used at 老槐树粮油铺.
  ...[107, 104, 105, 108].map((person, index) => voucher(756 + index, person, 2, [10, 50], 1)),
])

/** Won in the draw; answers its id. */
export function giveVoucher(user_id: number, off: number, from: number, user_cid: string) {
  const id = nextId(vouchers)
  vouchers.push({ ...voucher(id, user_id, 2, [off, from]), user_cid })
  return id
}
