import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { claimedProductCoupons } from './mall.ts'
import { porkShopId } from './stalls.ts'

/** A prepaid card with a fixed amount for one merchant. */
interface PickupCard {
  id: number
  user_id: number
  /** Id of the merchant who accepts the card, or 0 for the platform's mall. */
  merchant_id: number
  /** Value in yuan. */
  coupon_money: number
  /** 0: unused, 1: used, 4: expired, 5: settled with the shop. */
  status: number
  /** Name of the card. */
  consume_bigtype?: string
  /** Description. */
  descc?: string
  /** 1 if this is actually a small discount coupon. Missing for real pickup cards. */
  consume_type?: number
  /** Expiry time in Unix seconds. Cards without it never expire. */
  over_time?: number | null
  /** Ids of the orders that were paid with the card. */
  orders?: number[]
}

/** A coupon that a group leader has given to a customer. */
interface GroupCoupon {
  id: number
  user_id: number
  merchant_id: number
  /** Value in yuan. */
  coupon_money: number
  /** One of `groupCouponStatus`. */
  status: number
  create_time: string
  use_time?: string
  /** Id of the order that was paid with the coupon, as an array with one element. */
  orders?: number[]
  leader_id: number
  /** Id of the link through which the customer claimed the coupon. Missing if the leader sent the coupon directly. */
  link_id?: number
}

const inThirtyDays = hoursAgo(-30 * 24)

export const pickupCards = table('pickupCards', (): PickupCard[] =>
  [
    { id: 781, merchant_id: 11, coupon_money: 20, status: 0, descc: '粮油铺里任选', over_time: inThirtyDays },
    { id: 782, merchant_id: 11, coupon_money: 50, status: 0 },
    { id: 783, merchant_id: 0, coupon_money: 10, status: 0, consume_bigtype: '端午提货卡', over_time: null },
    { id: 784, merchant_id: 0, coupon_money: 100, status: 0, consume_bigtype: '年货提货卡', over_time: inThirtyDays },
    { id: 785, merchant_id: 17, coupon_money: 5, status: 0, consume_type: 1 },
    {
      id: 786,
      merchant_id: porkShopId,
      coupon_money: 200,
      status: 0,
      descc: '半扇以内随便挑',
      over_time: inThirtyDays,
    },
    { id: 787, merchant_id: porkShopId, coupon_money: 100, status: 1, descc: '年猪节提货', orders: [5017] },
    { id: 788, merchant_id: porkShopId, coupon_money: 300, status: 5, descc: '年猪节提货', orders: [5018, 5019] },
    { id: 789, merchant_id: porkShopId, coupon_money: 50, status: 4, descc: '中秋提货', over_time: hoursAgo(700) },
    { id: 790, merchant_id: 17, coupon_money: 5, status: 1, consume_type: 1, orders: [5003] },
    { id: 801, user_id: 107, merchant_id: 0, coupon_money: 50, status: 0 },
    { id: 802, user_id: 103, merchant_id: 0, coupon_money: 30, status: 1 },
  ].map((card) => ({ user_id: 101, ...card })),
)

export const groupCouponStatus = { unused: 0, used: 1, expired: 2 }

/** Coupons that group leaders have given to customers. Only the platform's own shop accepts them. */
export const groupLeaderCoupons = table('groupCoupons', (): GroupCoupon[] =>
  [
    { id: 791, user_id: 101, coupon_money: 10, status: 0, hours: 30 },
    { id: 792, user_id: 101, coupon_money: 30, status: 0, hours: 52, link_id: 1 },
    { id: 793, user_id: 101, coupon_money: 20, status: 1, hours: 400, use_time: formatHoursAgo(390) },
    { id: 794, user_id: 101, coupon_money: 20, status: 2, hours: 2400 },
    { id: 795, user_id: 103, coupon_money: 30, status: 1, hours: 50, use_time: formatHoursAgo(20), link_id: 1 },
    { id: 796, user_id: 107, coupon_money: 20, status: 0, hours: 28 },
  ].map(({ hours, ...coupon }) => ({
    merchant_id: 36948,
    leader_id: 102,
    create_time: formatHoursAgo(hours),
    ...coupon,
  })),
)

/** A card or coupon with which a customer can pay for part of an order. */
interface OrderCard {
  /** 0: unused, 1: used. */
  status: number
  /** Ids of the orders that were paid with the card. */
  orders?: number[]
  use_time?: string
}

/** Marks cards and coupons as used for an order. Returns `orderId` for convenience. */
export function markCardsUsedForOrder(cards: OrderCard[], orderId: number) {
  const used = 1
  for (const card of cards) {
    card.status = used
    card.orders = [orderId]
    const isGroupCoupon = 'leader_id' in card
    if (isGroupCoupon) card.use_time = formatTime(nowInSeconds())
  }
  return orderId
}

/** Makes the cards and coupons that were used for a refunded order valid again. */
export function restoreCardsAfterRefund(orderId: number) {
  const unused = { status: 0, orders: undefined, use_time: undefined }
  const cards: OrderCard[] = [...pickupCards, ...groupLeaderCoupons, ...platformCoupons, ...claimedProductCoupons]
  for (const card of cards) {
    if (card.orders?.includes(orderId)) Object.assign(card, unused)
  }
  for (const productCard of productCards) {
    if (productCard.use_order_id === orderId) productCard.use_order_id = 0
  }
}

/**
 * Returns how much a user has paid for an order with pickup cards, and the details of these cards for the bill.
 * `cardIds` is an array or a comma-separated string, because an order can use two cards.
 */
export function getPickupCardPayment(cardIds: unknown, userId: number) {
  // `String` joins the ids in an array with commas.
  const usedIds = String(cardIds ?? '').split(',')
  const usedCards = pickupCards.filter((card) => card.user_id === userId && usedIds.includes(String(card.id)))
  // If no pickup card was used, the app expects an empty array instead of an object with the details.
  if (!usedCards.length) return { cents: 0, info: [] }
  const cents = usedCards.reduce((sum, { coupon_money }) => sum + toCents(coupon_money), 0)
  return { cents, info: { id: usedCards.map(({ id }) => id).join('、'), coupon_money: toYuan(cents) } }
}

/**
 * Stored-value cards that several shops accept. `over` means expired. Cards with the `user_id` 0 have no owner yet. A
 * user can add such a card with its number (`card_no`) and password (`card_key`).
 */
export const storedCards = table('storedCards', () => [
  { card_no: '8600 2101 0001', card_key: '204816', user_id: 101, cents: 30000, over: false },
  { card_no: '8600 2101 0002', card_key: '359027', user_id: 101, cents: 5000, over: false },
  { card_no: '8600 2101 0003', card_key: '771530', user_id: 101, cents: 0, over: false },
  { card_no: '8600 2101 0004', card_key: '640218', user_id: 101, cents: 1200, over: true },
  { card_no: '8600 2101 0009', card_key: '668899', user_id: 0, cents: 20000, over: false },
])

/**
 * Cards that can each be exchanged for one product. `use_order_id` is the id of the order for that product, or 0 if the
 * card is unused. `over` means expired.
 */
export const productCards = table('goodsCards', () => {
  const rice = { coupon_name: '新米一袋', good_id: 2102, use_order_id: 0, over: false }
  const honey = { ...rice, coupon_name: '南坡土蜂蜜一瓶', good_id: 2002 }
  return [
    { ...rice, coupon_code: 'QHMI2026', jiaoyan_code: '4471', user_id: 101 },
    { ...honey, coupon_code: 'QHFM2025', jiaoyan_code: '9038', user_id: 101, use_order_id: 5005 },
    { ...rice, coupon_code: 'QHMI2024', jiaoyan_code: '1206', user_id: 101, over: true },
    { ...honey, coupon_code: 'QHFM2026', jiaoyan_code: '5520', user_id: 0 },
  ]
})

/** Coupons that customers can use for some products in the platform's mall. */
export const platformCoupons = table('platformCoupons', () =>
  [3, 10, 5].map((coupon_money, index) => ({
    id: 791 + index,
    user_id: 101,
    coupon_money,
    status: 0,
    consume_type: index ? 2 : 1,
    consume_bigtype: index ? '商城通用券' : '签到通用券',
    over_time: index ? inThirtyDays : null,
  })),
)

/** Codes on printed cards. Each code can be exchanged for a pickup card, but only once. */
export const exchangeCodes = table('exchangeCodes', () => [
  { code: 'QINGHE2026', coupon_money: 20, usedBy: 0 },
  { code: 'HUAISHU88', coupon_money: 8, usedBy: 0 },
])
