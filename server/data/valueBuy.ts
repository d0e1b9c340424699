import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { getOrderCodePath, addOrder, findOrderById, type Order } from './orders.ts'
import { findShopById } from './shops.ts'

/** Id of the category that contains all coupons. */
export const allCouponsCategoryId = 20002
export const couponCategories: [id: number, name: string][] = [
  [allCouponsCategoryId, '推荐'],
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

/** Status codes of customers' coupons and city vouchers. Refunded coupons count as expired. */
export const couponStatus = { unused: 0, used: 1, expired: 4 }

/**
 * Types of city vouchers: cashback from a big supermarket, or a discount that the user has won in the city's lottery.
 * Any type above 2 is the id of a shop category. Only shops in this category accept the voucher.
 */
export const voucherType = { cashback: 1, lottery: 2 }

/** Returns the Unix time in a number of months from now. A month counts as 30 days. */
function getExpiryTime(months: number) {
  const hoursFromNow = months * 30 * 24
  return hoursAgo(-hoursFromNow)
}

/**
 * Dishes of the set meals, keyed by coupon id and grouped by course. "*2.4" after a dish isn't a decimal number: it
 * means a quantity of 2 and a price of 4 yuan.
 */
const setMealDishes: Record<number, string> = {
  732: '主食|油条两根*2.4,肉包两个*2.6#饮品|豆浆两杯*2.4',
  735: '主食|牛肉面两碗*2.37',
  738: '主食|米糕两份*2.12#饮品|豆浆两杯*2.6',
  740: '热菜|回锅肉*1.48,水煮鱼*1.68,麻婆豆腐*1.24#汤和主食|番茄蛋汤*1.24,米饭四碗*4.16',
  743: '主食|油条*1.2#饮品|豆浆*1.4',
}

/** Creates a sample coupon that a merchant sells: a discount coupon if `terms` is given, otherwise a set meal. */
const createSampleCouponOnSale = (
  id: number,
  merchant_id: number,
  classify: number,
  coupon_title: string,
  price: number,
  [drawing, tint]: Parameters<typeof getPicturePath>,
  terms?: [discount: number, minimumPurchase: number],
) => ({
  id,
  merchant_id,
  classify,
  coupon_img: getPicturePath(drawing, tint),
  swiper_img: [getPicturePath(drawing, tint), getPicturePath('ticket', 'red')].join(','),
  coupon_title,
  coupon_describe: terms ? `满 ${terms[1]} 元可用` : '到店出示，当场做',
  price: price.toFixed(2),
  /** Discount in yuan. For a set meal, this is the regular price instead. */
  discount: terms?.[0] ?? Math.ceil(price * 1.4),
  full_money: terms?.[1] ?? 0,
  /** 1: discount coupon, 2: coupon for a set meal. */
  red_packet_type: terms ? 1 : 2,
  coupon_content: setMealDishes[id] ?? '',
  detail: '<p>买后三十天内有效。</p><p>到店先说一声有券，店家好备料。</p>',
  use_time: terms ? '' : '每天 6:00 到 20:00',
  use_rule: '一桌用一张#不和店里别的活动一起用',
  overdue_time: getExpiryTime(1),
  buy_num: 5,
  is_share: id % 2,
  share_scale: 10,
  num: 200,
  surplus: 126 - (id % 7) * 9,
  stock: 74 + (id % 7) * 9,
})

export const couponsOnSale = table('couponsOnSale', () => [
  createSampleCouponOnSale(731, 11, 20006, '粮油 20 元券', 16, ['ear-of-corn', 'amber'], [20, 59]),
  createSampleCouponOnSale(732, 14, 20003, '早点双人套餐', 9.9, ['steaming-bowl', 'red']),
  createSampleCouponOnSale(733, 17, 20007, '水果 10 元券', 8, ['red-apple', 'green'], [10, 30]),
  createSampleCouponOnSale(734, 25, 20004, '小炒 30 元券', 22, ['shallow-pan-of-food', 'amber'], [30, 100]),
  createSampleCouponOnSale(735, 26, 20005, '两碗牛肉面', 26, ['steaming-bowl', 'amber']),
  createSampleCouponOnSale(736, 22, 20007, '蔬菜 5 元券', 3.5, ['leafy-green', 'green'], [5, 20]),
  // A coupon without a type (0). Users pay for it directly in WeChat instead of in the operator's mini program.
  {
    ...createSampleCouponOnSale(737, 11, 20006, '新米尝鲜 10 元券', 6, ['cooked-rice', 'sand'], [10, 0]),
    coupon_describe: '到店报券号',
    red_packet_type: 0,
  },
  createSampleCouponOnSale(738, 11, 20006, '米糕豆浆双人餐', 12.5, ['rice-cracker', 'sand']),
  createSampleCouponOnSale(739, 11, 20006, '菜籽油 15 元券', 12, ['jar', 'amber'], [15, 80]),
  createSampleCouponOnSale(740, 25, 20004, '四人小炒套餐', 128, ['pot-of-food', 'red']),
  createSampleCouponOnSale(741, 25, 20004, '宵夜 10 元券', 6, ['beer-mug', 'amber'], [10, 40]),
  createSampleCouponOnSale(742, 26, 20005, '面馆 5 元券', 3, ['steaming-bowl', 'sand'], [5, 15]),
  createSampleCouponOnSale(743, 14, 20003, '豆浆油条一份', 3.8, ['glass-of-milk', 'sand']),
  createSampleCouponOnSale(744, 23, 20008, '鲜肉 20 元券', 17, ['cut-of-meat', 'red'], [20, 100]),
  createSampleCouponOnSale(745, 24, 20008, '河鱼 15 元券', 12, ['fish', 'blue'], [15, 60]),
  createSampleCouponOnSale(746, 29, 20009, '保洁 50 元券', 39, ['broom', 'teal'], [50, 200]),
  createSampleCouponOnSale(747, 37, 20010, '全家福 80 元券', 60, ['camera', 'pink'], [80, 300]),
  createSampleCouponOnSale(748, 15, 20011, '洗剪吹 10 元券', 8, ['scissors', 'violet'], [10, 35]),
])
type CouponOnSale = (typeof couponsOnSale)[number]

export function toCouponWithMerchant(coupon: CouponOnSale) {
  const shop = findShopById(coupon.merchant_id)!
  const { id, shop_name, merchant_name, merchant_img, merchant_address, merchant_phone } = shop
  return { ...coupon, merchant: { id, shop_name, merchant_name, merchant_img, merchant_address, merchant_phone } }
}

/** Creates a user's copy of a merchant's coupon. The copy keeps its terms even if the merchant changes them later. */
function createUserCoupon(id: number, user_id: number, order_id: number, coupon: CouponOnSale) {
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
    overdue_time: getExpiryTime(1),
    status: couponStatus.unused,
    /** Id of the order for which the user redeemed the coupon, or 0 if there is none. */
    used_order: 0,
    /** Redemption code. The last eight characters must be unique, because merchants can enter only those. */
    code: `QH${formatTime(nowInSeconds(), 'MMDD')}${String(order_id).padStart(4, '0')}`,
    code_url: getOrderCodePath({ order_type: OrderKind.coupon, order_id }),
  }
}
type UserCoupon = ReturnType<typeof createUserCoupon>

export const userCoupons = table('coupons', () => {
  const findCouponOnSale = (id: number) => couponsOnSale.find((coupon) => coupon.id === id)!
  const [oil, cake, trial] = [findCouponOnSale(731), findCouponOnSale(738), findCouponOnSale(737)]
  const createSampleCoupon = (id: number, orderId: number, coupon: CouponOnSale, changes: Partial<UserCoupon>) => ({
    ...createUserCoupon(id, 101, orderId, coupon),
    ...changes,
  })
  return [
    createSampleCoupon(701, 5021, oil, { coupon_title: '满 59 减 8', discount: 8, full_money: 59, price: '5.00' }),
    createSampleCoupon(702, 5022, oil, { coupon_title: '满 20 减 2', discount: 2, full_money: 20, price: '1.00' }),
    createSampleCoupon(703, 5020, cake, {
      coupon_title: '早起一份米糕',
      coupon_content: '主食|米糕*1.6',
      discount: 6,
      price: '4.50',
    }),
    createSampleCoupon(704, 5023, oil, { status: couponStatus.used, used_order: 5006 }),
    createSampleCoupon(705, 5024, cake, { status: couponStatus.expired, overdue_time: hoursAgo(900) }),
    createSampleCoupon(706, 5010, trial, {
      coupon_title: '满100元可用的代金券',
      discount: 100,
      full_money: 100,
      price: '88.00',
    }),
  ]
})

/**
 * Adds a coupon to the user's wallet, with an order for its purchase. `cents` is the price that the user has paid, or 0
 * for a free coupon. Returns the id of the order.
 */
export function giveCouponToUser(userId: number, coupon: CouponOnSale, cents = 0) {
  const orderId = addOrder(userId, {
    order_type: OrderKind.coupon,
    cents,
    // The order counts as received once the user has redeemed the coupon.
    status: OrderState.sent,
    shopId: coupon.merchant_id,
    coupon_id: coupon.id,
  })
  userCoupons.push(createUserCoupon(nextId(), userId, orderId, { ...coupon, price: toYuan(cents) }))
  return orderId
}

const findCouponBoughtInOrder = (order: Order) => userCoupons.find((coupon) => coupon.order_id === order.id)

/** Returns an order with the details of the coupon that the user bought in it, if any. */
export function toOrderWithCoupon(order: Order) {
  const userCoupon = findCouponBoughtInOrder(order)
  if (!userCoupon) return order
  const { id, coupon_id, code, code_url, status, user_id, order_id, ...coupon } = userCoupon
  // The app reads the redemption code and the status of the coupon from `couponlog`.
  const couponlog = { id, code, code_url, status, coupon }
  return { ...order, coupon_id, coupon, couponlog }
}

/**
 * Returns an order as the shop that sold the coupon sees it. Lists the coupon as a product, because the shop's order
 * page only shows product names.
 */
export function toSoldOrderWithCoupon(order: Order) {
  const userCoupon = findCouponBoughtInOrder(order)
  if (!userCoupon) return order
  const good_data = { good_name: userCoupon.coupon_title, good_img: userCoupon.coupon_img }
  const couponAsProduct = { good_data, price: order.order_price, order_num: 1 }
  return { ...toOrderWithCoupon(order), orderDetails: [couponAsProduct] }
}

/**
 * Marks a coupon as used. If the user has paid for an order with the coupon, `paidOrderId` is the id of that order.
 * Also marks the order in which the user bought the coupon as received.
 */
export function redeemCoupon(userCoupon: UserCoupon, paidOrderId = 0) {
  userCoupon.status = couponStatus.used
  userCoupon.used_order = paidOrderId
  const purchase = findOrderById(userCoupon.order_id)
  if (purchase?.status === OrderState.sent) purchase.status = OrderState.received
}

/** Returns the number of the order in which the user bought the coupon. */
export const getCouponOrderNumber = ({ order_id }: UserCoupon) => findOrderById(order_id)?.order_number ?? ''

/** Creates a city voucher. `consume_type` is a `voucherType`, and amounts are in yuan. */
const createCityVoucher = (
  id: number,
  user_id: number,
  consume_type: number,
  [discount, minimumPurchase]: [number, number],
  status = couponStatus.unused,
  monthsValid = 1,
) => ({
  id,
  user_id,
  consume_type,
  consume_money: discount,
  consume_full_money: minimumPurchase,
  consume_bigtype: consume_type === voucherType.cashback ? '大型商超' : '餐饮消费',
  over_time: getExpiryTime(monthsValid),
  status,
  /** Id of the phone that won the voucher. Only this phone can pay with it. In the browser, the id is "browser". */
  user_cid: 'browser',
  code: `CQ${82610000 + id * 37}`,
  code_url: getOrderCodePath({ order_type: 0, order_id: id, user_id, code: `CQ${82610000 + id * 37}` }),
})

export const cityVouchers = table('vouchers', () => {
  const { cashback, lottery } = voucherType
  const { used, expired } = couponStatus
  return [
    createCityVoucher(751, 101, lottery, [10, 50]),
    createCityVoucher(752, 101, cashback, [20, 100]),
    createCityVoucher(753, 101, cashback, [50, 300], used),
    createCityVoucher(754, 101, lottery, [10, 50], used),
    createCityVoucher(755, 101, lottery, [20, 100], expired, -1),
    // Sample vouchers that customers have used in the shop 老槐树粮油铺.
    ...[107, 104, 105, 108].map((userId, index) => createCityVoucher(756 + index, userId, lottery, [10, 50], used)),
  ]
})

/** Gives a user a voucher that the user has won in the city's lottery. Returns the id of the voucher. */
export function giveLotteryVoucherToUser(userId: number, discount: number, minimumPurchase: number, phoneId: string) {
  const id = nextId()
  const voucher = createCityVoucher(id, userId, voucherType.lottery, [discount, minimumPurchase])
  cityVouchers.push({ ...voucher, user_cid: phoneId })
  return id
}
