import { getOrderStatusLabel, orderStatusLabels, type Order, type OrderStatusLabels } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'

const shopLabels = { ...orderStatusLabels, [OrderState.done]: '交易完成', [OrderState.refused]: '已拒绝退货' }
const answeredReturnLabels = ['已同意退货', '已拒绝退货']

/** Status labels in the shop's order list. */
export const listLabels: OrderStatusLabels = {
  ...shopLabels,
  [OrderState.sent]: '已发货',
  [OrderState.returning]: ['退货待处理', ...answeredReturnLabels],
}
/** Status labels on the shop's page for a single order. */
export const detailLabels: OrderStatusLabels = {
  ...shopLabels,
  [OrderState.returning]: ['用户退货待处理', ...answeredReturnLabels],
}

const returnPending = 1
export const returnAccepted = 2

/** Whether the customer has requested a return that the shop hasn't answered yet. */
export const isReturnPending = ({ status, refund_i: returnRequest }: Order) =>
  status === OrderState.returning && Number(returnRequest?.status) === returnPending

const tagClasses: Record<number, string> = {
  [OrderState.unpaid]: 'off',
  [OrderState.paid]: 'wait',
  [OrderState.received]: 'ok',
  [OrderState.done]: 'ok',
  [OrderState.refunded]: 'off',
  [OrderState.refused]: 'bad',
}

/** Returns the label of an order's status tag, and the CSS class that sets the tag's colour. */
export const getOrderStatusTag = (order: Order, labels: OrderStatusLabels) => ({
  label: getOrderStatusLabel(order, labels),
  tagClass: isReturnPending(order) ? 'wait' : tagClasses[order.status],
})

const allStatuses = 0
/** Tabs of the shop's order list: the order status that a tab requests from the server, and the tab's label. */
export const statusTabs = [
  [allStatuses, '全部'],
  [OrderState.paid, '待发货'],
  [OrderState.received, '待评价'],
  [OrderState.done, '已完成'],
  [OrderState.returning, '用户退货'],
  [OrderState.refused, '拒绝退货'],
] as const

const hiddenKinds = [OrderKind.outsideTheApp, OrderKind.withdrawal, OrderKind.smartOrder, OrderKind.takeaway]

/** Whether the shop's order list shows an order. Hides cancelled orders and orders that other pages show. */
export const isShownInShopOrderList = ({ status, order_type }: Order) =>
  status !== OrderState.cancelled && !hiddenKinds.includes(order_type)

/** Platform category for essential supplies during an epidemic. */
const epidemicSuppliesCategoryId = 3065

/**
 * Returns the status that an order gets when the shop ships it. Usually, the order then waits for the customer to
 * receive it. Orders with epidemic supplies are complete at once, because the shop hands the supplies out immediately.
 */
export function getStatusAfterShipping({ orderDetails }: Order) {
  const hasEpidemicSupplies = orderDetails.some(
    ({ good_data: product }) => Number(product?.classify_one) === epidemicSuppliesCategoryId,
  )
  return hasEpidemicSupplies ? OrderState.done : OrderState.sent
}
