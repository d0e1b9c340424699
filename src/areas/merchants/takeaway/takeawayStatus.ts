import { getCodeLabel } from '@/common/labels'
import { DeliveryState } from '@/records/deliveryState'
import { OrderState } from '@/records/orderState'
import type { TakeawayOrder } from './takeawayOrder'

/** How one page describes the status of its orders. */
interface StatusLabels {
  /** Labels keyed by order status. They take precedence over the labels for the delivery status. */
  order: Record<number, string>
  /** Labels for takeaways, keyed by delivery status. */
  takeaway: Record<number, string>
  /** Labels for errands, keyed by delivery status. */
  errand: Record<number, string>
}

const customerListLabels = { 1: '未接单', 2: '待取货', 3: '待取货', 4: '配送中', 5: '已完成' }
const customerDetailLabels = { 1: '等待骑手接单', 2: '商家制作中', 3: '骑手取货中', 4: '骑手配送中', 5: '已完成' }

const labelsByPage = {
  customerList: {
    order: { 1: '待支付', 6: '退款中', 7: '', 8: '已退款' },
    takeaway: customerListLabels,
    errand: customerListLabels,
  },
  customerDetail: {
    order: { 1: '', 6: '退款申请中', 7: '', 8: '退款成功' },
    takeaway: customerDetailLabels,
    errand: { ...customerDetailLabels, 2: '骑手取货中' },
  },
  rider: {
    order: {},
    takeaway: { 1: '未接单', 2: '制作中', 3: '待取货', 4: '配送中', 5: '已完成' },
    errand: { 1: '未接单', 2: '待取货', 4: '配送中', 5: '已完成' },
  },
  /** Shops only see a label for refunds. */
  shop: { order: { 6: '申请退款中', 8: '退款成功' }, takeaway: {}, errand: {} },
} satisfies Record<string, StatusLabels>

/** Returns the status label of a takeaway or errand for the given page, or an empty string if the page shows none. */
export function getTakeawayStatusLabel(order: TakeawayOrder, page: keyof typeof labelsByPage) {
  const labels: StatusLabels = labelsByPage[page]
  const orderStatusLabel = labels.order[order.status]
  if (orderStatusLabel !== undefined) return orderStatusLabel
  const deliveryLabels = order.isErrand ? labels.errand : labels.takeaway
  return getCodeLabel(deliveryLabels, order.takefood_status)
}

/** Whether the customer has paid the order, and has neither received nor requested a refund. */
export function isPaidWithoutRefund({ status }: TakeawayOrder) {
  const isPaid = status !== OrderState.unpaid && status !== OrderState.cancelled
  const hasRefund = status === OrderState.returning || status === OrderState.refunded
  return isPaid && !hasRefund
}

/** Whether the shop can see an order. Unpaid and cancelled orders are hidden from shops. */
export const isVisibleToShop = ({ status }: TakeawayOrder) =>
  status !== OrderState.unpaid && status !== OrderState.cancelled

export type CustomerAction = 'cancel' | 'pay' | 'refund' | 'rate'

/** Returns the actions that customers can take in their order list. */
export function getCustomerActions(order: TakeawayOrder): CustomerAction[] {
  if (order.status === OrderState.unpaid) return ['cancel', 'pay']
  const actions: CustomerAction[] = []
  // Until a rider accepts the order, customers can get a refund without asking the shop.
  const canRefundNow = isPaidWithoutRefund(order) && order.takefood_status === DeliveryState.waiting
  if (canRefundNow) actions.push('refund')
  if (order.status === OrderState.received) actions.push('rate')
  return actions
}

/** Whether the customer can ask the shop for a refund. This isn't possible for errands. */
export const canRequestRefund = (order: TakeawayOrder) => !order.isErrand && isPaidWithoutRefund(order)

export type RiderAction = 'grab' | 'fetch' | 'deliver'

/** Returns the rider's next action, or undefined if the rider has to wait for the shop or has delivered the order. */
export function findNextRiderAction({ isErrand, takefood_status }: TakeawayOrder): RiderAction | undefined {
  // The shop has to prepare a takeaway before the rider can pick it up. Errands need no preparation.
  const readyForPickup = isErrand ? DeliveryState.taken : DeliveryState.ready
  if (takefood_status === DeliveryState.waiting) return 'grab'
  if (takefood_status === readyForPickup) return 'fetch'
  if (takefood_status === DeliveryState.onItsWay) return 'deliver'
  return undefined
}
