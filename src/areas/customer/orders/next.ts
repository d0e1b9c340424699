/*
 * Picks a short text and a picture for an order from its status and, once it is sent, also from
 * its kind. Returning orders are handled first because their text depends on the return request.
 * All other statuses except sent go straight to the table, where an unknown one gives undefined.
 */
import card from '@/assets/orders/credit-card.svg'
import done from '@/assets/orders/check-mark-button.svg'
import money from '@/assets/orders/dollar-banknote.svg'
import parcel from '@/assets/orders/package.svg'
import star from '@/assets/orders/star.svg'
import ticket from '@/assets/orders/ticket.svg'
import truck from '@/assets/orders/delivery-truck.svg'
import type { Order } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

type Next = readonly [words: string, picture: string]

const next: Record<number, Next> = {
  1: ['付款后商家开始准备', card],
  2: ['商家正在准备', parcel],
  3: ['包裹正在路上', truck],
  4: ['说说用得怎么样', star],
  5: ['谢谢光顾，欢迎再来', done],
  7: ['订单已取消', parcel],
  8: ['钱已经退回', money],
  9: ['有疑问可以联系客服', parcel],
}

const returned = ['等商家答复退货申请', '钱会退回到付款的地方', '有疑问可以联系客服']

/** What happens with an order now, and its picture; what one fetches or uses at the shop isn't sent. */
export function nextOf({ order_type, status, refund_i, school_data }: Order): Next | undefined {
  // Request status 1 reads index 0. A missing request gives NaN and status 4 gives index 3, so
  // both end as an empty text.
  if (status === OrderState.returning) return [returned[Number(refund_i?.status) - 1] ?? '', parcel]
  if (status !== OrderState.sent) return next[status]
  if (order_type === OrderKind.coupon || order_type === OrderKind.meal) return ['到店使用', ticket]
  if (order_type === OrderKind.homestay) return [String(school_data?.arrive_time ?? '到店使用'), ticket]
  const byCarrier = order_type === OrderKind.goods || order_type === OrderKind.express
  return byCarrier ? ['收到后请确认，7天后自动收货', truck] : next[status]
}
