import { hasContent } from '@/common/coerce'
import { settings } from '@/common/settings'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { Order } from '@/records/order'
import { pickupCardKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

/** Returns label-value pairs about the pickup card (提货卡) with which the customer may have paid part of the price. */
function getPickupCardRows({ user_third_coupon_id: cardId, discount: amountPaidWithCard }: Order): KeyValueRow[] {
  const notUsed = '未使用提货卡'
  return [
    ['接单店铺', settings.pickupShopName],
    ['提货卡卡号', cardId || notUsed],
    ['提货卡金额', Number(amountPaidWithCard) ? amountPaidWithCard : notUsed],
  ]
}

const hasBeenShipped = ({ status }: Order) =>
  status === OrderState.sent || status === OrderState.received || status === OrderState.done

/** Returns label-value pairs for an order page: how the customer paid, how the shop shipped, and any return request. */
export function getPaymentAndShippingRows(order: Order): KeyValueRow[] {
  const price = { yuan: order.order_price ?? 0 }
  const returnRequest = order.refund_i
  const rows: KeyValueRow[] = []
  // If the buyer hasn't used a card, the server may send an empty array.
  if (hasContent(order.third_coupon_info)) rows.push(...getPickupCardRows(order))
  // Orders that accept pickup cards show the amount that the card didn't cover. Other orders show the payment method.
  if (pickupCardKinds.includes(order.order_type)) rows.push(['差额支付', price])
  else rows.push(['支付方式', order.order_pay_way])
  rows.push(['支付金额', price], ['支付时间', order.create_time])
  if (hasBeenShipped(order)) rows.push(['物流公司和单号', order.logistics_data || '无'])
  if (order.status === OrderState.returning) {
    rows.push(['退货理由', returnRequest?.reason], ['退货图片', returnRequest?.img ? [returnRequest.img] : ''])
  }
  return rows
}
