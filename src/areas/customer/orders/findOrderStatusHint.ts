import card from '@/assets/orders/credit-card.svg'
import checkMark from '@/assets/orders/check-mark-button.svg'
import money from '@/assets/orders/dollar-banknote.svg'
import parcel from '@/assets/orders/package.svg'
import star from '@/assets/orders/star.svg'
import ticket from '@/assets/orders/ticket.svg'
import truck from '@/assets/orders/delivery-truck.svg'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

type StatusHint = readonly [text: string, picture: string]

const hintsByStatus: Record<number, StatusHint> = {
  1: ['付款后商家开始准备', card],
  2: ['商家正在准备', parcel],
  3: ['包裹正在路上', truck],
  4: ['说说用得怎么样', star],
  5: ['谢谢光顾，欢迎再来', checkMark],
  7: ['订单已取消', parcel],
  8: ['已退款', money],
  9: ['有疑问可以联系客服', parcel],
}

/** Texts for return requests that are pending, accepted or refused, in this order. */
const returnTexts = ['等商家答复退货申请', '退款将原路退回', '有疑问可以联系客服']

/** Returns a text and a picture that tell the buyer what happens next, or undefined for an unknown order status. */
export function findOrderStatusHint({ order_type, status, refund_i, school_data }: Order): StatusHint | undefined {
  if (status === OrderState.returning) return [returnTexts[Number(refund_i?.status) - 1] ?? '', parcel]
  if (status !== OrderState.sent) return hintsByStatus[status]
  // Coupons, meals and homestays are used on site, although they have the same status as a shipped parcel.
  if (order_type === OrderKind.coupon || order_type === OrderKind.meal) return ['到店使用', ticket]
  if (order_type === OrderKind.homestay) return [String(school_data?.arrive_time ?? '到店使用'), ticket]
  const isShippedByShop = order_type === OrderKind.goods || order_type === OrderKind.express
  return isShippedByShop ? ['收到后请确认，7天后自动收货', truck] : hintsByStatus[status]
}
