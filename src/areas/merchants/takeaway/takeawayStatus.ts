import { getCodeLabel } from '@/common/labels'
import { DeliveryState } from '@/records/deliveryState'
import { OrderState } from '@/records/orderState'
import type { OrderStatus } from '@/records/orderStatus'
import type { TakeawayOrder } from './takeawayOrder'

/** The status labels that one page shows for its orders. */
interface StatusLabels {
  /** Labels keyed by order status. An order without one of these labels gets the label of its delivery status. */
  order: Record<number, string>
  /** Labels for takeaways, keyed by delivery status. */
  takeaway: Record<number, string>
  /** Labels for errands, keyed by delivery status. */
  errand: Record<number, string>
}

const customerListLabels = {
  [DeliveryState.waiting]: '未接单',
  [DeliveryState.taken]: '待取货',
  [DeliveryState.ready]: '待取货',
  [DeliveryState.onItsWay]: '配送中',
  [DeliveryState.arrived]: '已完成',
}
const customerDetailLabels = {
  [DeliveryState.waiting]: '等待骑手接单',
  [DeliveryState.taken]: '商家制作中',
  [DeliveryState.ready]: '骑手取货中',
  [DeliveryState.onItsWay]: '骑手配送中',
  [DeliveryState.arrived]: '已完成',
}

const labelsByPage = {
  customerList: {
    order: {
      [OrderState.unpaid]: '待支付',
      [OrderState.returning]: '退款中',
      [OrderState.cancelled]: '',
      [OrderState.refunded]: '已退款',
    },
    takeaway: customerListLabels,
    errand: customerListLabels,
  },
  customerDetail: {
    order: {
      [OrderState.unpaid]: '',
      [OrderState.returning]: '退款申请中',
      [OrderState.cancelled]: '',
      [OrderState.refunded]: '退款成功',
    },
    takeaway: customerDetailLabels,
    errand: { ...customerDetailLabels, [DeliveryState.taken]: '骑手取货中' },
  },
  rider: {
    order: { [OrderState.returning]: '申请退款中', [OrderState.refunded]: '已退款' },
    takeaway: {
      [DeliveryState.waiting]: '未接单',
      [DeliveryState.taken]: '制作中',
      [DeliveryState.ready]: '待取货',
      [DeliveryState.onItsWay]: '配送中',
      [DeliveryState.arrived]: '已完成',
    },
    errand: {
      [DeliveryState.waiting]: '未接单',
      [DeliveryState.taken]: '待取货',
      [DeliveryState.onItsWay]: '配送中',
      [DeliveryState.arrived]: '已完成',
    },
  },
  /** Shops only see a label for refunds. */
  shop: {
    order: { [OrderState.returning]: '申请退款中', [OrderState.refunded]: '退款成功' },
    takeaway: {},
    errand: {},
  },
} satisfies Record<string, StatusLabels>

/** Returns the status label that a page shows for a takeaway or errand, or an empty string if it shows none. */
export function getTakeawayStatusLabel(order: TakeawayOrder, page: keyof typeof labelsByPage) {
  const labels: StatusLabels = labelsByPage[page]
  const orderStatusLabel = labels.order[order.status]
  if (orderStatusLabel !== undefined) return orderStatusLabel
  const deliveryLabels = order.isErrand ? labels.errand : labels.takeaway
  return getCodeLabel(deliveryLabels, order.takefood_status)
}

/** Returns the status of a takeaway or errand in a list of orders. */
export function getTakeawayStatus(order: TakeawayOrder, page: keyof typeof labelsByPage): OrderStatus {
  const { status, takefood_status: deliveryStatus } = order
  const label = getTakeawayStatusLabel(order, page)
  if (status === OrderState.unpaid) return { label, progress: 'unpaid' }
  // The shop still has to answer a refund request, even after the delivery.
  if (status === OrderState.returning) return { label, progress: 'active' }
  const isOver =
    status === OrderState.cancelled || status === OrderState.refunded || deliveryStatus === DeliveryState.arrived
  return { label, progress: isOver ? 'over' : 'active' }
}

/** Whether the customer has paid the order, and has neither received nor requested a refund. */
export function isPaidWithoutRefund({ status }: TakeawayOrder) {
  const isPaid = status !== OrderState.unpaid && status !== OrderState.cancelled
  const hasRefund = status === OrderState.returning || status === OrderState.refunded
  return isPaid && !hasRefund
}

/** Whether the shop sees an order in its list. Unpaid and cancelled orders are hidden. */
export const isVisibleToShop = ({ status }: TakeawayOrder) =>
  status !== OrderState.unpaid && status !== OrderState.cancelled

export type CustomerAction = 'cancel' | 'pay' | 'refund' | 'rate'

/** Returns the actions that the customer's order list offers for an order. */
export function getCustomerActions(order: TakeawayOrder): CustomerAction[] {
  if (order.status === OrderState.unpaid) return ['cancel', 'pay']
  const actions: CustomerAction[] = []
  // Until a rider accepts the order, customers get a refund without asking the shop.
  const isWaitingForRider = order.takefood_status === DeliveryState.waiting
  if (isWaitingForRider && isPaidWithoutRefund(order)) actions.push('refund')
  if (order.status === OrderState.received) actions.push('rate')
  return actions
}

/** Whether the customer can ask the shop for a refund. For an errand, there is no shop to ask. */
export const canRequestRefund = (order: TakeawayOrder) => !order.isErrand && isPaidWithoutRefund(order)

/** `grab`: accept an order. `fetch`: confirm the pickup. `deliver`: confirm the delivery. */
export type RiderAction = 'grab' | 'fetch' | 'deliver'

/**
 * Returns the rider's next action, or undefined if the rider has to wait for the shop or has delivered the order, or if
 * the customer has got a refund.
 */
export function findNextRiderAction({ isErrand, status, takefood_status }: TakeawayOrder): RiderAction | undefined {
  if (status === OrderState.refunded) return undefined
  if (takefood_status === DeliveryState.waiting) return 'grab'
  // Riders can start an errand as soon as they have accepted it. The shop has to prepare a takeaway first.
  const statusBeforePickup = isErrand ? DeliveryState.taken : DeliveryState.ready
  if (takefood_status === statusBeforePickup) return 'fetch'
  if (takefood_status === DeliveryState.onItsWay) return 'deliver'
  return undefined
}
