import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { porkShopId } from './market.ts'

/** A pickup card, good for its amount at one merchant; merchant 0 is the platform's mall. */
interface PickupCard {
  id: number
  user_id: number
  merchant_id: number
  coupon_money: number
  /** 0 unused, 1 used, 4 expired, 5 settled with the shop. */
  status: number
  /** What it is called, and what is said about it. */
  consume_bigtype?: string
  descc?: string
  /** 1: a small coupon that takes money off. */
  consume_type?: number
  /** Unix seconds; cards without an end hold for good. */
  over_time?: number | null
  /** The orders that it was used for. */
  orders?: number[]
}

/** A coupon from a group leader. */
interface GroupCoupon {
  id: number
  user_id: number
  merchant_id: number
  coupon_money: number
  /** 0 unused, 1 used, 2 expired. */
  status: number
  create_time: string
  use_time?: string
  /** The order that it was used for. */
  orders?: number[]
  /** Who gave it, and the link that it was claimed from, if there was one. */
  leader_id: number
  link_id?: number
}

const nextMonth = hoursAgo(-30 * 24)

export const pickupCards = table('pickupCards', (): PickupCard[] =>
  [
    { id: 781, merchant_id: 11, coupon_money: 20, status: 0 },
    { id: 782, merchant_id: 11, coupon_money: 50, status: 0 },
    { id: 783, merchant_id: 0, coupon_money: 10, status: 0, consume_bigtype: '端午提货卡', over_time: null },
    { id: 784, merchant_id: 0, coupon_money: 100, status: 0, consume_bigtype: '年货提货卡', over_time: nextMonth },
    { id: 785, merchant_id: 17, coupon_money: 5, status: 0, consume_type: 1 },
    { id: 786, merchant_id: porkShopId, coupon_money: 200, status: 0, descc: '半扇以内随便挑', over_time: nextMonth },
    { id: 787, merchant_id: porkShopId, coupon_money: 100, status: 1, descc: '年猪节提货', orders: [5017] },
    { id: 788, merchant_id: porkShopId, coupon_money: 300, status: 5, descc: '年猪节提货', orders: [5018, 5019] },
    { id: 789, merchant_id: porkShopId, coupon_money: 50, status: 4, descc: '中秋提货', over_time: hoursAgo(700) },
    { id: 790, merchant_id: 17, coupon_money: 5, status: 1, consume_type: 1, orders: [5003] },
    { id: 801, user_id: 107, merchant_id: 0, coupon_money: 50, status: 0 },
    { id: 802, user_id: 103, merchant_id: 0, coupon_money: 30, status: 1 },
  ].map((card) => ({ user_id: 101, ...card })),
)

/** Coupons from group leaders, good at the platform's own shop. */
export const groupCoupons = table('groupCoupons', (): GroupCoupon[] =>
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

/** They are used up by an order, and lead to it from then on. */
export function redeemCards(held: (PickupCard | GroupCoupon)[], order: number) {
  for (const one of held) {
    one.status = 1
    one.orders = [order]
    if ('leader_id' in one) one.use_time = formatTime(nowInSeconds())
  }
  return order
}

/** What an order was had with can be used again, once the order is paid back. */
export function restoreCards(order: number) {
  for (const one of [...pickupCards, ...groupCoupons])
    if (one.orders?.includes(order)) Object.assign(one, { status: 0, orders: undefined, use_time: undefined })
  for (const card of goodsCards) if (card.use_order_id === order) card.use_order_id = 0
}

/** What pickup cards have paid of an order, as its bills tell it: an order takes two of them. */
export function paidWithCards(ids: unknown, user_id: number) {
  const wanted = String(ids ?? '').split(',')
  const used = pickupCards.filter((one) => one.user_id === user_id && wanted.includes(String(one.id)))
  const cents = used.reduce((sum, { coupon_money }) => sum + toCents(coupon_money), 0)
  return { cents, info: used.length ? { id: used.map(({ id }) => id).join('、'), coupon_money: toYuan(cents) } : [] }
}

/**
 * Cards with money on them, for the shops that take them. Amounts are cents. Those that belong to nobody yet
 * are bound by their number and password.
 */
export const storedCards = table('storedCards', () => [
  { card_no: '8600 2101 0001', card_key: '204816', user_id: 101, cents: 30000, over: false },
  { card_no: '8600 2101 0002', card_key: '359027', user_id: 101, cents: 5000, over: false },
  { card_no: '8600 2101 0003', card_key: '771530', user_id: 101, cents: 0, over: false },
  { card_no: '8600 2101 0004', card_key: '640218', user_id: 101, cents: 1200, over: true },
  { card_no: '8600 2101 0009', card_key: '668899', user_id: 0, cents: 20000, over: false },
])

/** Cards that stand for one goods; `use_order_id` is the order that it was had with. */
export const goodsCards = table('goodsCards', () => {
  const rice = { coupon_name: '新米一袋', good_id: 2102, use_order_id: 0, over: false }
  const honey = { ...rice, coupon_name: '南坡土蜂蜜一瓶', good_id: 2002 }
  return [
    { ...rice, coupon_code: 'QHMI2026', jiaoyan_code: '4471', user_id: 101 },
    { ...honey, coupon_code: 'QHFM2025', jiaoyan_code: '9038', user_id: 101, use_order_id: 5005 },
    { ...rice, coupon_code: 'QHMI2024', jiaoyan_code: '1206', user_id: 101, over: true },
    { ...honey, coupon_code: 'QHFM2026', jiaoyan_code: '5520', user_id: 0 },
  ]
})

/** Coupons of the platform, for goods of its mall that allow them. */
export const platformCoupons = table('platformCoupons', () =>
  [3, 10, 5].map((coupon_money, index) => ({
    id: 791 + index,
    user_id: 101,
    coupon_money,
    status: 0,
    consume_type: index ? 2 : 1,
    consume_bigtype: index ? '商城通用券' : '签到通用券',
    over_time: index ? nextMonth : null,
  })),
)

/** Codes on printed cards, each good once. */
export const exchangeCodes = table('exchangeCodes', () => [
  { code: 'QINGHE2026', coupon_money: 20, usedBy: 0 },
  { code: 'HUAISHU88', coupon_money: 8, usedBy: 0 },
])
