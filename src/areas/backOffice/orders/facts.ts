/*
 * Turns an order into label-value rows about its payment, shipping and return. Rows that depend on
 * the order's kind or status are spread into one list, whose order is the order of the rows.
 */
import { settings } from '@/common/settings'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { Order } from '@/records/order'
import { pickupCardKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

/** How an order was paid, and what became of the goods. */
export function paidBy(order: Order): KeyValueRow[] {
  const { order_type, status, order_price, discount, create_time, refund_i } = order
  const price = { yuan: order_price ?? 0 }
  const none = '未使用提货卡'
  // `Number` makes a discount of "0" count as an unused card, although the text "0" itself is
  // truthy.
  const card: KeyValueRow[] = [
    ['接单店铺', settings.pickupShopName],
    ['提货卡卡号', order.user_third_coupon_id || none],
    ['提货卡金额', Number(discount) ? discount : none],
  ]
  // The picture is wrapped in a list, or replaced with an empty text if the customer sent none.
  const returned: KeyValueRow[] = [
    ['退货理由', refund_i?.reason],
    ['退货图片', refund_i?.img ? [refund_i.img] : ''],
  ]
  return [
    ...(order.third_coupon_info ? card : []),
    pickupCardKinds.includes(order_type) ? ['差额支付', price] : ['支付方式', order.order_pay_way],
    ['支付金额', price],
    ['支付时间', create_time],
    ...([OrderState.sent, OrderState.received, OrderState.done].includes(status)
      ? [['物流公司和单号', order.logistics_data || '无'] as const]
      : []),
    ...(status === OrderState.returning ? returned : []),
  ]
}
