import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { hashText } from '@/common/hashText'
import { getUnconfirmedActions, type UnconfirmedAction } from '@/runtime/unconfirmedActions'
import type { PaymentStatusPage } from './getPaymentStatusPage'

/** What is known of a payment that may have been made already. */
export interface UnconfirmedPayment extends UnconfirmedAction, PaymentStatusPage {
  /** The app in which it is paid. */
  app: string
  /** The user was asked about it, and paid something else. From then on he is asked only if he pays the same again. */
  passed?: boolean
}

/** Deeds have a question of their own. */
export const getUnconfirmedPayments = (user: unknown) =>
  getUnconfirmedActions(user).filter((one): one is UnconfirmedPayment => 'bill' in one)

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
export function hashOrder(
  order: Record<string, unknown>,
  number: unknown = order.order_number ?? order.out_trade_no,
): string {
  if (number) return hashText([number, order.payment_order].join(' '))
  const lines = arrayOrEmpty<Record<string, unknown>>(order.goods ?? order.goods_message ?? parseJson(order.goodsInfo))
  const goods = lines.map((line) => pick(tellingGoods, line)).toSorted()
  // Stored cards pay for goods by a request that names no kind.
  return hashText(goods.join() || pick(telling, order))
}
