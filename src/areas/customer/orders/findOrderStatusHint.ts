import checkMark from '@/assets/orders/check-mark-button.svg'
import card from '@/assets/orders/credit-card.svg'
import truck from '@/assets/orders/delivery-truck.svg'
import money from '@/assets/orders/dollar-banknote.svg'
import parcel from '@/assets/orders/package.svg'
import star from '@/assets/orders/star.svg'
import ticket from '@/assets/orders/ticket.svg'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

type StatusHint = readonly [text: string, picture: string]

const hintsByStatus: Record<number, StatusHint> = {
  [OrderState.unpaid]: ['付款后商家开始准备', card],
  [OrderState.paid]: ['商家正在准备', parcel],
  [OrderState.sent]: ['包裹正在路上', truck],
  [OrderState.received]: ['说说用得怎么样', star],
  [OrderState.done]: ['谢谢光顾，欢迎再来', checkMark],
  [OrderState.cancelled]: ['订单已取消', parcel],
  [OrderState.refunded]: ['已退款', money],
  [OrderState.refused]: ['有疑问可以联系客服', parcel],
}

/** Hints for orders that the buyer wants to return, keyed by the status of the return request. */
const returnHints: Record<number, string> = {
  // Waiting for the shop's answer
  1: '等待商家处理退货申请',
  // Accepted
  2: '退款将原路退回',
  // Refused
  3: '有疑问可以联系客服',
}

/** Returns a hint about what happens next with an order. Returns undefined if the order status is unknown. */
export function findOrderStatusHint(order: Order): StatusHint | undefined {
  const { order_type, status, refund_i: returnRequest, school_data: homestay } = order
  if (status === OrderState.returning) return [returnHints[Number(returnRequest?.status)] ?? '', parcel]
  if (status !== OrderState.sent) return hintsByStatus[status]
  // Meals, coupons and homestays also have the status "sent". Customers use them on site, unless a meal is delivered.
  if (order_type === OrderKind.meal && order.address_data) return ['按预约时间送餐', parcel]
  if (order_type === OrderKind.coupon || order_type === OrderKind.meal) return ['到店使用', ticket]
  if (order_type === OrderKind.homestay) return [String(homestay?.arrive_time ?? '到店使用'), ticket]
  const isShippedByShop = order_type === OrderKind.goods || order_type === OrderKind.express
  return isShippedByShop ? ['收到后请确认，7天后自动收货', truck] : hintsByStatus[status]
}
