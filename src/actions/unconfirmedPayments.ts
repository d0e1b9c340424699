import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { hashText } from '@/common/hashText'
import { getUnconfirmedActions, type UnconfirmedAction } from '@/runtime/unconfirmedActions'
import type { PaymentStatusPage } from './getPaymentStatusPage'

/** A payment that may have been successful already. */
export interface UnconfirmedPayment extends UnconfirmedAction, PaymentStatusPage {
  /** Name of the app in which the user pays. */
  app: string
  /**
   * The user has been asked about this payment and has paid a different order since then. Only ask about it again if
   * the user pays the same order again.
   */
  passed?: boolean
}

/** Returns the user's unconfirmed payments. Leaves out other actions, for which the app asks a different question. */
export const getUnconfirmedPayments = (user: unknown) =>
  getUnconfirmedActions(user).filter((action): action is UnconfirmedPayment => 'bill' in action)

/** Fields that identify an existing order, or say what is bought for whom. */
const identifyingFields = [
  'order_type',
  'orderid',
  'order_id',
  'orderId',
  'order_door_id',
  'payment_id',
  'payment_order',
  // A shop, one of its coupons, a ticket, or a job offer
  'merchant_id',
  'shop_id',
  'coupon_id',
  'ticketing_id',
  'position_id',
  // A household's water or gas account, a campus card, or a homestay with the booked nights
  'house_number',
  'fueling_id',
  'acc_no',
  'school_code',
  'garden_type_name',
  'garden_arrive_time',
  // The destination of an errand, or the recipient of a gift
  'takefood_address',
  'toUserPhone',
]
/** Fields that identify a product and its variant in orders of the mall, of doors and of merchants. */
const productIdFields = ['goods_id', 'sku', 'good_id', 'id', 'norm_id']

const joinFieldValues = (record: Record<string, unknown>, names: string[]) =>
  names.map((name) => record[name] || '').join(' ')

/**
 * Returns a hash that identifies an order on all pages where it can be paid. It's based on the order number if there is
 * one, and otherwise on what the user buys. It must not depend on anything that can differ between two attempts to pay
 * the same order: amounts, quantities, notes, the delivery address, and applied coupons, cards and points.
 */
export function hashOrder(
  order: Record<string, unknown>,
  orderNumber: unknown = order.order_number ?? order.out_trade_no,
): string {
  // `payment_order` distinguishes a deposit from the final payment.
  if (orderNumber) return hashText([orderNumber, order.payment_order].join(' '))
  const lineItems = order.goods ?? order.goods_message ?? parseJson(order.goodsInfo)
  const products = arrayOrEmpty<Record<string, unknown>>(lineItems).map((item) =>
    joinFieldValues(item, productIdFields),
  )
  // Leave out the order's other fields, since payments with stored-value cards don't send the kind of order.
  if (products.length) return hashText(products.toSorted().join())
  return hashText(joinFieldValues(order, identifyingFields))
}
