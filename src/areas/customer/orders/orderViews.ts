import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { orderCentreKinds, OrderKind, lineItemKinds } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

/** Button below an order. */
export interface OrderAction {
  text: string
  /** What the button does. Without a type, the page shows only the text, not a button. */
  type?: 'cancel' | 'pay' | 'receive' | 'rate'
  /** Additional text on the button. */
  hint?: string
}

interface OrderDisplay {
  labels: OrderStatusLabels
  /** The buttons for each order status. */
  actions?: Record<number, OrderAction[]>
}
/** Status labels and buttons for each `order_type`. Type 0 applies to all types that aren't listed. */
export type OrderView = Record<number, OrderDisplay>

const pay: OrderAction = { text: '立即付款', type: 'pay' }
const cancel: OrderAction = { text: '取消订单', type: 'cancel' }
const receive: OrderAction = { text: '确认收货', type: 'receive' }
const rate: OrderAction = { text: '立即评价', type: 'rate' }

const commonLabels = { ...orderStatusLabels, 9: '商家拒绝退货' }
const productLabels = { ...commonLabels, 6: ['退货申请中', '同意退货', '拒绝退货'] }
/** Coupons and homestays are used on site, so their labels don't mention a delivery. */
const onSiteLabels = { ...orderStatusLabels, 3: '待核销', 5: '已支付', 6: '退货中' }

const unpaidActions = { 1: [cancel, pay] }
const allActions = { ...unpaidActions, 3: [receive], 4: [rate] }

/** Labels and buttons in the list of the order centre. */
export const orderListView: OrderView & Record<(typeof orderCentreKinds)[number], OrderDisplay> = {
  [OrderKind.goods]: { labels: productLabels, actions: allActions },
  [OrderKind.coupon]: { labels: onSiteLabels, actions: allActions },
  [OrderKind.meal]: { labels: productLabels, actions: { ...unpaidActions, 4: [rate] } },
  [OrderKind.homestay]: { labels: onSiteLabels, actions: unpaidActions },
  [OrderKind.mall]: { labels: { ...productLabels, 1: '' }, actions: allActions },
  [OrderKind.pickupCard]: { labels: { 2: '待发货', 3: '待领取', 5: '已完成', 8: '已退款' } },
  [OrderKind.express]: { labels: productLabels, actions: allActions },
}

const detailLabels = { ...commonLabels, 6: ['退货申请中', '商家同意退货', '商家拒绝退货'] }
const detailActions = { ...unpaidActions, 4: [{ ...rate, text: '去评价' }] }
const deliveryActions = {
  ...detailActions,
  3: [{ ...receive, hint: '（7天自动收货）' }],
  5: [{ text: '已完成' }],
}

/** Labels and buttons on the page of a single order. */
export const orderDetailView: OrderView = {
  0: { labels: detailLabels, actions: detailActions },
  [OrderKind.goods]: { labels: detailLabels, actions: deliveryActions },
  [OrderKind.express]: { labels: detailLabels, actions: deliveryActions },
}

/** Returns an order's status label and the buttons that are available in that status. */
export function getOrderLabelAndActions(order: Order, view: OrderView) {
  const display = view[order.order_type] ?? view[0]
  const label = getOrderStatusLabel(order, display?.labels ?? {})
  const actions = display?.actions?.[order.status] ?? []
  return { label, actions }
}

/** Tabs of the order centre. The server defines their numbers, which can differ from the order status. */
export const orderFilters = [
  [0, '全部'],
  [1, '待发货'],
  [3, '待收货'],
  [4, '待评价'],
  [5, '已完成'],
] as const

/**
 * Returns whether the order centre shows an order in the tab with this filter number. The server already filters orders
 * of shop products, but the app has to check the status of all other orders.
 */
export function isOrderInFilter({ order_type, status }: Order, filter: number) {
  if (status === OrderState.cancelled || !orderCentreKinds.includes(order_type)) return false
  const isFilteredByServer = lineItemKinds.includes(order_type)
  if (isFilteredByServer || !filter || status === filter) return true
  // The tab "待发货" (to be shipped) has the number 1, but also shows orders that are already paid.
  if (filter === 1) return status === OrderState.paid
  // Refunded pickup cards count as completed orders.
  return filter === 5 && status === OrderState.refunded && order_type === OrderKind.pickupCard
}
