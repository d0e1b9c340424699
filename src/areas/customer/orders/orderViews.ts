import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { orderCentreKinds, OrderKind, lineItemKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'
import type { OrderStatus } from '@/records/orderStatus'

/** Button on an order, such as "pay" or "cancel". */
export interface OrderAction {
  text: string
  /** Action of the button. If missing, the order page shows plain text instead of a button. */
  type?: 'cancel' | 'pay' | 'receive' | 'rate'
  /** Smaller text after the button's label. */
  hint?: string
}

interface OrderDisplay {
  labels: OrderStatusLabels
  /** Buttons for each order status. */
  actions?: Record<number, OrderAction[]>
}

const otherOrderTypes = 0
/** Status labels and buttons, keyed by `order_type`. `otherOrderTypes` is the key for all types that aren't listed. */
export type OrderView = Record<number, OrderDisplay>

const pay: OrderAction = { text: '立即付款', type: 'pay' }
const cancel: OrderAction = { text: '取消订单', type: 'cancel' }
const receive: OrderAction = { text: '确认收货', type: 'receive' }
const rate: OrderAction = { text: '立即评价', type: 'rate' }

const commonLabels = { ...orderStatusLabels, [OrderState.refused]: '商家拒绝退货' }
const productLabels = { ...commonLabels, [OrderState.returning]: ['退货申请中', '同意退货', '拒绝退货'] }
/** Labels for coupons and homestays. Customers use these on site, so the labels don't mention a delivery. */
const onSiteLabels = {
  ...orderStatusLabels,
  [OrderState.sent]: '待核销',
  [OrderState.done]: '已支付',
  [OrderState.returning]: '退货中',
}

const unpaidActions = { [OrderState.unpaid]: [cancel, pay] }
const allActions = { ...unpaidActions, [OrderState.sent]: [receive], [OrderState.received]: [rate] }

/** Status labels and buttons in the order centre. */
export const orderListView: OrderView & Record<(typeof orderCentreKinds)[number], OrderDisplay> = {
  [OrderKind.goods]: { labels: productLabels, actions: allActions },
  [OrderKind.coupon]: { labels: onSiteLabels, actions: allActions },
  [OrderKind.meal]: { labels: productLabels, actions: { ...unpaidActions, [OrderState.received]: [rate] } },
  [OrderKind.homestay]: { labels: onSiteLabels, actions: unpaidActions },
  [OrderKind.mall]: { labels: { ...productLabels, [OrderState.unpaid]: '' }, actions: allActions },
  [OrderKind.pickupCard]: {
    labels: {
      [OrderState.paid]: '待发货',
      [OrderState.sent]: '待领取',
      [OrderState.done]: '已完成',
      [OrderState.refunded]: '已退款',
    },
  },
  [OrderKind.express]: { labels: productLabels, actions: allActions },
}

const detailLabels = { ...commonLabels, [OrderState.returning]: ['退货申请中', '商家同意退货', '商家拒绝退货'] }
const detailActions = { ...unpaidActions, [OrderState.received]: [{ ...rate, text: '去评价' }] }
const deliveryActions = {
  ...detailActions,
  [OrderState.sent]: [{ ...receive, hint: '（7天自动收货）' }],
  [OrderState.done]: [{ text: '已完成' }],
}

/** Status labels and buttons on the page of a single order. */
export const orderDetailView: OrderView = {
  [otherOrderTypes]: { labels: detailLabels, actions: detailActions },
  [OrderKind.goods]: { labels: detailLabels, actions: deliveryActions },
  [OrderKind.express]: { labels: detailLabels, actions: deliveryActions },
}

const statesUnderWay: number[] = [OrderState.paid, OrderState.sent, OrderState.returning]

function getOrderProgress(status: OrderState): OrderStatus['progress'] {
  if (status === OrderState.unpaid) return 'unpaid'
  return statesUnderWay.includes(status) ? 'active' : 'over'
}

export function getOrderStatusAndActions(order: Order, view: OrderView) {
  const displayForOrderType = view[order.order_type] ?? view[otherOrderTypes]
  return {
    label: getOrderStatusLabel(order, displayForOrderType?.labels ?? {}),
    progress: getOrderProgress(order.status),
    actions: displayForOrderType?.actions?.[order.status] ?? [],
  }
}

/** Tab numbers that the server expects. Most tabs have the same number as the `OrderState` of the orders in the tab. */
const OrderTab = { all: 0, toBeShipped: 1, toBeReceived: 3, toBeReviewed: 4, completed: 5 } as const
export const orderTabs = [
  [OrderTab.all, '全部'],
  [OrderTab.toBeShipped, '待发货'],
  [OrderTab.toBeReceived, '待收货'],
  [OrderTab.toBeReviewed, '待评价'],
  [OrderTab.completed, '已完成'],
] as const

/** Returns whether an order belongs in a tab of the order centre. */
export function isOrderInTab({ order_type, status }: Order, tab: number) {
  if (status === OrderState.cancelled || !orderCentreKinds.includes(order_type)) return false
  // The server already filters orders of shop products by tab. Check the status of all other orders here.
  const isFilteredByServer = lineItemKinds.includes(order_type)
  if (isFilteredByServer || tab === OrderTab.all || status === tab) return true
  if (tab === OrderTab.toBeShipped) return status === OrderState.paid
  // Refunded pickup cards count as completed orders.
  const isRefundedPickupCard = order_type === OrderKind.pickupCard && status === OrderState.refunded
  return tab === OrderTab.completed && isRefundedPickupCard
}
