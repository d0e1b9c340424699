import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

const shopLabels = { ...orderStatusLabels, 5: '交易完成', 9: '已拒绝退货' }
const answeredReturnLabels = ['已同意退货', '已拒绝退货']

/** Status labels in the shop's list of orders. */
export const listLabels: OrderStatusLabels = { ...shopLabels, 3: '已发货', 6: ['退货待处理', ...answeredReturnLabels] }
/** Status labels on the page that shows a single order. */
export const detailLabels: OrderStatusLabels = { ...shopLabels, 6: ['用户退货待处理', ...answeredReturnLabels] }

/** Whether the customer has asked to return the order, and the shop hasn't answered yet. */
export function isReturnPending({ status, refund_i: returnRequest }: Order) {
  const waitingForAnswer = 1
  return status === OrderState.returning && Number(returnRequest?.status) === waitingForAnswer
}

const tagClasses: Record<number, string> = { 1: 'off', 2: 'wait', 4: 'ok', 5: 'ok', 8: 'off', 9: 'bad' }

/** Returns the text of the tag that shows an order's status, and the CSS class for its colour. */
export const getStatusTag = (order: Order, labels: OrderStatusLabels) => ({
  label: getOrderStatusLabel(order, labels),
  tagClass: isReturnPending(order) ? 'wait' : tagClasses[order.status],
})

/** Tabs of the shop's list of orders, with the status that each tab requests from the server. 0 means all orders. */
export const statusTabs = [
  [0, '全部'],
  [2, '待发货'],
  [4, '待评价'],
  [5, '已完成'],
  [6, '用户退货'],
  [9, '拒绝退货'],
] as const

const hiddenKinds = [OrderKind.outsideTheApp, OrderKind.withdrawal, OrderKind.smartOrder, OrderKind.takeaway]

/** Whether an order appears in the shop's list. The server also returns cancelled orders and orders for other pages. */
export const isListedOrder = ({ status, order_type }: Order) =>
  status !== OrderState.cancelled && !hiddenKinds.includes(order_type)

/** ID of the platform category for essential supplies during an epidemic. */
const epidemicSupplies = 3065

/**
 * Returns the status that an order gets when the shop ships it. Essential supplies during an epidemic are handed out
 * immediately, so their orders are complete at once.
 */
export function getStatusAfterShipping({ orderDetails }: Order) {
  const hasEpidemicSupplies = orderDetails.some(
    ({ good_data: product }) => Number(product?.classify_one) === epidemicSupplies,
  )
  return hasEpidemicSupplies ? OrderState.done : OrderState.sent
}
