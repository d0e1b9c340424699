import { fromJson, listOf } from '@/common/given'
import { storage } from '@/common/storage'
import { fingerprint } from '@/common/fingerprint'
import type { PaidPlace } from './paidPlace'

/**
 * Payments of which nobody knows how they ended, and those that were `paid` without their user. He is asked before he pays the
 * same again: for 10 minutes, or for 12 hours after a lost answer. They are kept as things of the phone, apart from the pages
 * that were left, so he is asked however the app is opened later, and whoever has used it meanwhile.
 */
export interface UnsurePayment extends PaidPlace {
  /** Whose it is. */
  user: unknown
  /** What is paid: `whatIsPaid`. */
  what: string
  /** The app in which it is paid. */
  app: string
  begun: number
  /** Its answer was lost. */
  lost?: boolean
  /** The user was asked about it, and paid something else. From then on he is asked only if he pays the same again. */
  passed?: boolean
  /** It was paid after the user had left its page. */
  paid?: boolean
  /** Another payment was begun since. A result page may be about that one, so it doesn't settle this one. */
  before?: boolean
}

declare module '@/common/storage' {
  interface Stored {
    unsurePayments: UnsurePayment[]
  }
}

const minute = 60_000
/**
 * Whoever was in WeChat knows for some minutes whether he paid, and then buys the same anew. A lost answer he has to look
 * up, maybe once there is a network again.
 */
const isFresh = ({ begun, lost }: UnsurePayment) => Date.now() - begun < (lost ? 12 * 60 : 10) * minute

const all = () => (storage.get('unsurePayments') ?? []).filter(isFresh)
const keep = (payments: UnsurePayment[]) => storage.set('unsurePayments', payments)
const othersThan = ({ user, what }: UnsurePayment) => all().filter((one) => one.user !== user || one.what !== what)

export const unsureOf = (user: unknown) => all().filter((one) => one.user === user)
/** Of each order the latest counts. */
export const note = (payment: UnsurePayment) => keep([...othersThan(payment), payment])
export const forget = (payment: UnsurePayment) => keep(othersThan(payment))

/** A payment begins, whatever becomes of it. */
export const begin = () => keep(all().map((one) => ({ ...one, before: true })))
/**
 * A result page tells the user how his payment in another app has ended. It says nothing of a lost answer: it may be an
 * earlier order's that comes up once more.
 */
export const resultSeen = () => keep(all().filter(({ lost, paid, before }) => lost || paid || before))

/** These name an order that exists, or tell what is bought and for whom. */
const telling = [
  'order_type',
  'orderid',
  'order_id',
  'orderId',
  'order_door_id',
  'payment_id',
  'payment_order',
  // A shop, a coupon that it sells, a ticket, a position
  'merchant_id',
  'shop_id',
  'coupon_id',
  'ticketing_id',
  'position_id',
  // A household, a pupil's card, a house and its nights
  'house_number',
  'fueling_id',
  'acc_no',
  'school_code',
  'garden_type_name',
  'garden_arrive_time',
  // Where an errand leads, who gets a gift
  'takefood_address',
  'toUserPhone',
]
/** Goods with their size: of the mall, of doors and of a shop. */
const tellingGoods = ['goods_id', 'sku', 'good_id', 'id', 'norm_id']

const pick = (names: string[], from: Record<string, unknown>) => names.map((name) => from[name] || '').join(' ')

/**
 * Tells an order again on whatever page it is paid: by its number, or by what is bought if it is only made by paying.
 * Whatever the buyer may choose anew for the same order doesn't count, nor what the first payment has changed: the amount,
 * how many, notes, where goods are sent, and the coupons, cards and points that are applied.
 */
export function whatIsPaid(
  order: Record<string, unknown>,
  number: unknown = order.order_number ?? order.out_trade_no,
): string {
  if (number) return fingerprint([number, order.payment_order].join(' '))
  const lines = listOf<Record<string, unknown>>(order.goods ?? order.goods_message ?? fromJson(order.goodsInfo))
  const goods = lines.map((line) => pick(tellingGoods, line)).toSorted()
  // Stored cards pay for goods by a request that names no kind.
  return fingerprint(goods.join() || pick(telling, order))
}
