import { hoursAgo, table } from '../kept.ts'
import { pic } from '../pictures/paths.ts'

/** A coupon that a user has bought. Amounts are yuan. */
interface Coupon {
  id: number
  user_id: number
  merchant_id: number
  /** 1 takes money off, 2 a set meal. */
  red_packet_type: number
  coupon_title: string
  discount: number
  full_money: number
  /** 0 unused, 1 used, 4 expired. */
  status: number
  [field: string]: unknown
}

/** A voucher of the city: 2 won in the draw, above 2 for shops of that class. */
interface Voucher {
  id: number
  user_id: number
  consume_type: number
  consume_money: number
  consume_full_money: number
  status: number
}

/** A pickup card, good for its amount at one merchant; merchant 0 is the platform's mall. */
interface PickupCard {
  id: number
  user_id: number
  merchant_id: number
  coupon_money: number
  status: number
  consume_bigtype?: string
  /** Unix seconds; cards without an end hold for good. */
  over_time?: number | null
}

const nextMonth = hoursAgo(-30 * 24)

export const coupons = table('coupons', (): Coupon[] =>
  [
    { id: 701, red_packet_type: 1, coupon_title: '满 59 减 8', discount: 8, full_money: 59 },
    { id: 702, red_packet_type: 1, coupon_title: '满 20 减 2', discount: 2, full_money: 20 },
    { id: 703, red_packet_type: 2, coupon_title: '早起一份米糕', discount: 6, full_money: 0 },
  ].map((one) => ({
    user_id: 101,
    merchant_id: 11,
    merchant_name: '老槐树粮油铺',
    coupon_img: pic('ticket', 'red'),
    overdue_time: nextMonth,
    status: 0,
    ...one,
  })),
)

export const vouchers = table('vouchers', (): Voucher[] => [
  { id: 751, user_id: 101, consume_type: 2, consume_money: 10, consume_full_money: 50, status: 0 },
])

export const pickupCards = table('pickupCards', (): PickupCard[] => [
  { id: 781, user_id: 101, merchant_id: 11, coupon_money: 20, status: 0 },
  { id: 782, user_id: 101, merchant_id: 11, coupon_money: 50, status: 0 },
  {
    id: 783,
    user_id: 101,
    merchant_id: 0,
    coupon_money: 10,
    status: 0,
    consume_bigtype: '端午提货卡',
    over_time: null,
  },
  {
    id: 784,
    user_id: 101,
    merchant_id: 0,
    coupon_money: 100,
    status: 0,
    consume_bigtype: '年货提货卡',
    over_time: nextMonth,
  },
])

/** Coupons from buying as a group, good at the platform's own shop. */
export const groupCoupons = table('groupCoupons', (): PickupCard[] => [
  { id: 791, user_id: 101, merchant_id: 36948, coupon_money: 10, status: 0 },
  { id: 792, user_id: 101, merchant_id: 36948, coupon_money: 30, status: 0 },
])

/** Cards with money on them, for the shops that take them. Amounts are cents. */
export const storedCards = table('storedCards', () => [
  { card_no: '8600 2101 0001', user_id: 101, cents: 30000 },
  { card_no: '8600 2101 0002', user_id: 101, cents: 5000 },
])

/** Cards that stand for one goods; `use_order_id` is the order that it was had with. */
export const goodsCards = table('goodsCards', () => [
  { coupon_code: 'QHMI2026', coupon_name: '新米一袋', user_id: 101, good_id: 2102, use_order_id: 0 },
])

/** Coupons of the platform, for goods of its mall that allow them. */
export const platformCoupons = table('platformCoupons', () =>
  [3, 10, 5].map((coupon_money, index) => ({
    id: 791 + index,
    user_id: 101,
    coupon_money,
    status: 0,
    consume_bigtype: index ? '商城通用券' : '签到通用券',
    over_time: index ? nextMonth : null,
  })),
)

/** Codes on printed cards, each good once. */
export const exchangeCodes = table('exchangeCodes', () => [
  { code: 'QINGHE2026', coupon_money: 20, usedBy: 0 },
  { code: 'HUAISHU88', coupon_money: 8, usedBy: 0 },
])

/** A coupon that a merchant sells. Amounts are yuan. */
const onSale = (id: number, merchant_id: number, title: string, price: number, discount: number, full_money = 0) => ({
  id,
  merchant_id,
  coupon_img: pic(full_money ? 'ticket' : 'red-envelope', 'red'),
  coupon_title: title,
  coupon_describe: full_money ? `满 ${full_money} 元可用` : '到店出示',
  price,
  discount,
  full_money,
  /** 1 takes money off, 2 a set meal. */
  red_packet_type: full_money ? 1 : 2,
  detail: '<p>买后三十天内有效，没用过随时退。</p>',
  num: 200,
  surplus: 126,
})

export const couponsOnSale = table('couponsOnSale', () => [
  onSale(731, 11, '粮油 20 元券', 16, 20, 59),
  onSale(732, 14, '早点双人套餐', 9.9, 0),
  onSale(733, 17, '水果 10 元券', 8, 10, 30),
  onSale(734, 25, '小炒 30 元券', 22, 30, 100),
  onSale(735, 26, '两碗牛肉面', 26, 0),
  onSale(736, 22, '蔬菜 5 元券', 3.5, 5, 20),
  // Paid in the app itself.
  { ...onSale(737, 11, '新米尝鲜 10 元券', 6, 10), red_packet_type: 0 },
])
