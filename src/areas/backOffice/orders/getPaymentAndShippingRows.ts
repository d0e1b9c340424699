import { settings } from '@/common/settings'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { Order } from '@/records/order'
import { pickupCardKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

function getPickupCardRows({ user_third_coupon_id, discount }: Order): KeyValueRow[] {
  const notUsed = '未使用提货卡'
  return [
    ['接单店铺', settings.pickupShopName],
    ['提货卡卡号', user_third_coupon_id || notUsed],
    ['提货卡金额', Number(discount) ? discount : notUsed],
  ]
}

const isShipped = ({ status }: Order) =>
  status === OrderState.sent || status === OrderState.received || status === OrderState.done

/** Returns the details that an order page shows about the payment, the shipment and a requested return. */
export function getPaymentAndShippingRows(order: Order): KeyValueRow[] {
  const price = { yuan: order.order_price ?? 0 }
  const returnRequest = order.refund_i
  const rows: KeyValueRow[] = []
  if (order.third_coupon_info) rows.push(...getPickupCardRows(order))
  if (pickupCardKinds.includes(order.order_type)) rows.push(['差额支付', price])
  else rows.push(['支付方式', order.order_pay_way])
  rows.push(['支付金额', price], ['支付时间', order.create_time])
  if (isShipped(order)) rows.push(['物流公司和单号', order.logistics_data || '无'])
  if (order.status === OrderState.returning) {
    rows.push(['退货理由', returnRequest?.reason], ['退货图片', returnRequest?.img ? [returnRequest.img] : ''])
  }
  return rows
}
