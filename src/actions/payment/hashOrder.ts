import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { hashText } from '@/common/hashText'

/** Fields that identify an existing order, or what the user buys and for whom. */
const identifyingFields = [
  'order_type',
  'orderid',
  'order_id',
  'orderId',
  'order_door_id',
  'payment_id',
  'payment_order',
  // Shops, coupons, tickets and job offers
  'merchant_id',
  'shop_id',
  'coupon_id',
  'ticketing_id',
  'position_id',
  // Water and gas accounts of households, campus cards, and homestays with the booked nights
  'house_number',
  'fueling_id',
  'acc_no',
  'school_code',
  'garden_type_name',
  'garden_arrive_time',
  // Destinations of errands, and recipients of gifts
  'takefood_address',
  'toUserPhone',
]
/** Fields that identify a product and its variant. The mall, door orders and merchants use different field names. */
const productIdFields = ['goods_id', 'sku', 'good_id', 'id', 'norm_id']

/** Fields with the quantity of a product. */
const quantityFields = ['num', 'good_num']
/** All other fields whose values the user sees before paying: address, coupons, cards and plan. */
const visibleFields = [
  'address_id',
  'user_coupon_id',
  'user_third_coupon_id',
  'single_coupon',
  // In payments with stored-value cards, `remarks` contains the cards. In other orders, it's the user's note.
  'remarks',
  'price_id',
]

/** Joins the values of the named fields into one string. Missing, empty and zero values all count as empty. */
function joinFieldValues(record: Record<string, unknown>, names: string[]) {
  // Sort arrays, because the server may return the same coupons in a different sequence.
  const values = names.map((name) => (Array.isArray(record[name]) ? record[name].toSorted().join() : record[name]))
  return values.map((value) => value || '').join(' ')
}

/** Joins the named fields of all products in an order. The sequence of the products doesn't matter. */
function joinProductFields(order: Record<string, unknown>, fieldNames: string[]) {
  const products = arrayOrEmpty<Record<string, unknown>>(
    order.goods ?? order.goods_message ?? parseJson(order.goodsInfo),
  )
  return products
    .map((product) => joinFieldValues(product, fieldNames))
    .toSorted()
    .join()
}

/** Returns the order number in a payment request. Undefined if the request contains none. */
export const findOrderNumber = (order: Record<string, unknown>) => order.order_number ?? order.out_trade_no

/**
 * Returns a hash that is the same for every attempt to pay an order, on any page. It's based on the order number if
 * there is one, and otherwise on what the user buys. It ignores everything that can change between two attempts:
 * amounts, quantities, notes, the delivery address, and applied coupons, cards and points.
 */
export function hashOrder(order: Record<string, unknown>, orderNumber = findOrderNumber(order)): string {
  // `payment_order` distinguishes a deposit from the final payment.
  if (orderNumber) return hashText([orderNumber, order.payment_order].join(' '))
  const products = joinProductFields(order, productIdFields)
  // Use only the products, because payments with stored-value cards lack other fields, such as the kind of order.
  return hashText(products || joinFieldValues(order, identifyingFields))
}

/**
 * Returns a string that contains everything that the user checks before paying, such as the address and the quantities.
 * Leaves out the amount, because `PaymentSnapshot` contains it separately.
 */
export const getOrderFingerprint = (order: Record<string, unknown>) =>
  [
    findOrderNumber(order),
    joinFieldValues(order, identifyingFields),
    joinFieldValues(order, visibleFields),
    joinProductFields(order, [...productIdFields, ...quantityFields]),
  ].join('\n')
