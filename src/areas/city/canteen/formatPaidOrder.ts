import { toText } from '@/common/coerce'
import { getBoughtProducts, type Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

/** Returns a number with its unit, such as "2人", or an empty string if the number is missing. */
const formatCount = (count: unknown, unit: string) => toText(count) && `${toText(count)}${unit}`

/** Summarises for screen readers what `PaidOrder` shows about an order: "两荤一素午饭1份，小米粥2份，已核销". */
export function formatPaidOrder(order: Order) {
  const parts: string[] = []
  if (order.order_type === OrderKind.homestay) {
    parts.push('田园民宿', toText(order.school_data?.name), formatCount(order.school_data?.people_num, '人'))
  } else if (order.order_type === OrderKind.meal) {
    parts.push(...getBoughtProducts(order).map(({ name, num: quantity }) => toText(name) + formatCount(quantity, '份')))
  }
  if (order.status > OrderState.sent) parts.push('已核销')
  return parts.filter(Boolean).join('，')
}
