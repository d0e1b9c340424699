import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { OrderKind } from '@/records/orderKind'
import type { OrderStatus } from '@/records/orderStatus'
import type { ServiceOrder } from './replies'
import { ServiceOrderStatus } from './serviceOrderStatus'

export type CustomerAction = 'pay' | 'cancel' | 'requestRefund' | 'confirm' | 'review'
export type MerchantAction = 'start' | 'finish' | 'refund'
type ActionsByRole = { customer: CustomerAction; merchant: MerchantAction }

interface OrderView<Role extends keyof ActionsByRole> {
  /** Label for the status. Missing if the text of a button already makes the status clear. */
  statusText?: string
  /** Button texts, keyed by action. The main action comes last. */
  actions?: { readonly [Action in ActionsByRole[Role]]?: string }
}

const requestRefund = '申请退款'

/** Status texts and buttons for the customer and the merchant, keyed by order status. */
export const orderViews: {
  readonly [status: string]: { customer: OrderView<'customer'>; merchant: OrderView<'merchant'> }
} = {
  [ServiceOrderStatus.cancelled]: { customer: { statusText: '已取消' }, merchant: { statusText: '已取消' } },
  [ServiceOrderStatus.unpaid]: {
    customer: { actions: { cancel: '取消订单', pay: '去支付' } },
    merchant: { statusText: '待支付' },
  },
  [ServiceOrderStatus.paid]: {
    customer: { statusText: '已支付', actions: { requestRefund } },
    merchant: { actions: { start: '去服务' } },
  },
  [ServiceOrderStatus.inProgress]: {
    customer: { statusText: '服务中', actions: { requestRefund } },
    merchant: { statusText: '服务中', actions: { finish: '确认完成' } },
  },
  [ServiceOrderStatus.finished]: {
    customer: { actions: { requestRefund, confirm: '待确认' } },
    merchant: { statusText: '待用户确认' },
  },
  [ServiceOrderStatus.confirmed]: { customer: { actions: { review: '去评价' } }, merchant: { statusText: '待评价' } },
  [ServiceOrderStatus.reviewed]: { customer: { statusText: '已评价' }, merchant: { statusText: '已评价' } },
  [ServiceOrderStatus.refundRequested]: {
    customer: { statusText: '退款中' },
    merchant: { actions: { refund: '退款申请' } },
  },
  [ServiceOrderStatus.refunded]: { customer: { statusText: '已退款' }, merchant: { statusText: '已退款' } },
}

/** Statuses of orders whose service is complete or won't take place. */
const closedStatuses: readonly number[] = [
  ServiceOrderStatus.cancelled,
  ServiceOrderStatus.confirmed,
  ServiceOrderStatus.reviewed,
  ServiceOrderStatus.refunded,
]

/** Returns an order's status and actions for the customer or the merchant. Both are empty for unknown statuses. */
export function getServiceOrderStatusAndActions<Role extends keyof ActionsByRole>(
  { status }: ServiceOrder,
  role: Role,
) {
  const view: OrderView<Role> = orderViews[String(status)]?.[role] ?? {}
  const { statusText = '', actions = {} } = view
  const actionsWithTexts = Object.entries(actions) as [action: ActionsByRole[Role], buttonText: string][]
  const isClosed = closedStatuses.includes(Number(status))
  const orderStatus: OrderStatus = { label: statusText, progress: isClosed ? 'over' : 'active' }
  return { status: orderStatus, actions: actionsWithTexts }
}

/** Returns the details of an order as rows for `KeyValues`. If `canCall` is set, the phone number has a call button. */
export function getServiceOrderRows(order: ServiceOrder, { canCall = false } = {}): KeyValueRow[] {
  const rows: KeyValueRow[] = [
    ['服务内容', [order.specs_name, order.good_name].filter(Boolean).join('/')],
    ['联系人', order.nickname],
    ['电话', order.phone, canCall && order.phone ? 'call' : undefined],
    ['服务地址', order.detailed_address],
    ['下单时间', order.create_time],
  ]
  if (order.price) rows.push(['金额', { yuan: order.price }])
  return rows
}

/** After an order has changed on the server, shows its new status in a list without reloading the list. */
export function setOrderStatusInList(
  list: { rows: ServiceOrder[]; markRowMoved: () => void },
  order: ServiceOrder,
  status: number,
) {
  list.rows = list.rows.map((row) => (row.id === order.id ? { ...row, status } : row))
  list.markRowMoved()
}

/** Returns the request fields for paying a housekeeping order. */
export const createServiceOrderPaymentFields = ({ id, price }: ServiceOrder) => ({
  orderid: id,
  money: price,
  order_type: OrderKind.housekeeping,
})
