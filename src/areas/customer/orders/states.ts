import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { orderCentreKinds, OrderKind, lineItemKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

/** What somebody can do with an order: its words, and what they do. */
export interface OrderStep {
  text: string
  act?: 'cancel' | 'pay' | 'receive' | 'rate'
  hint?: string
}

interface Kind {
  labels: OrderStatusLabels
  steps?: Record<number, OrderStep[]>
}
/** How one place shows orders: by `order_type`, and under 0 all the others. */
export type OrderView = Record<number, Kind>

const pay: OrderStep = { text: '立即付款', act: 'pay' }
const cancel: OrderStep = { text: '取消订单', act: 'cancel' }
const receive: OrderStep = { text: '确认收货', act: 'receive' }
const rate: OrderStep = { text: '立即评价', act: 'rate' }

const words = { ...orderStatusLabels, 9: '商家拒绝退货' }
const goods = { ...words, 6: ['退货申请中', '同意退货', '拒绝退货'] }
/** What one uses in a shop isn't received. */
const used = { ...orderStatusLabels, 3: '待核销', 5: '已支付', 6: '退货中' }

const unpaid = { 1: [cancel, pay] }
const whole = { ...unpaid, 3: [receive], 4: [rate] }

/** The order centre's list. */
export const listView: OrderView & Record<(typeof orderCentreKinds)[number], Kind> = {
  [OrderKind.goods]: { labels: goods, steps: whole },
  [OrderKind.coupon]: { labels: used, steps: whole },
  [OrderKind.meal]: { labels: goods, steps: { ...unpaid, 4: [rate] } },
  [OrderKind.homestay]: { labels: used, steps: unpaid },
  [OrderKind.mall]: { labels: { ...goods, 1: '' }, steps: whole },
  [OrderKind.pickupCard]: { labels: { 2: '待发货', 3: '待领取', 5: '已完成', 8: '已退款' } },
  [OrderKind.express]: { labels: goods, steps: whole },
}

const returned = { ...words, 6: ['退货申请中', '商家同意退货', '商家拒绝退货'] }
const ratedLater = { ...unpaid, 4: [{ ...rate, text: '去评价' }] }
const sent = { ...ratedLater, 3: [{ ...receive, hint: '（7天自动收货）' }], 5: [{ text: '已完成' }] }

/** The page of one order. */
export const detailView: OrderView = {
  0: { labels: returned, steps: ratedLater },
  [OrderKind.goods]: { labels: returned, steps: sent },
  [OrderKind.express]: { labels: returned, steps: sent },
}

/** How an order stands, and what can be done: `stateOf(order, listView)`. */
export function stateOf(order: Order, view: OrderView) {
  const kind = view[order.order_type] ?? view[0]
  return { label: getOrderStatusLabel(order, kind?.labels ?? {}), steps: kind?.steps?.[order.status] ?? [] }
}

/** The filters of the order centre. Their numbers are the server's, and not the codes of a status. */
export const orderFilters = [
  [0, '全部'],
  [1, '待发货'],
  [3, '待收货'],
  [4, '待评价'],
  [5, '已完成'],
] as const

/**
 * Of goods from a shop the server alone decides what belongs to a filter; of the others an equal number does,
 * and a paid order, which is on its way to be sent, belongs to "待发货".
 */
export function isListed({ order_type, status }: Order, filter: number) {
  if (status === OrderState.cancelled || !orderCentreKinds.includes(order_type)) return false
  if (lineItemKinds.includes(order_type) || !filter || status === filter) return true
  if (filter === 1) return status === OrderState.paid
  return filter === 5 && status === OrderState.refunded && order_type === OrderKind.pickupCard
}
