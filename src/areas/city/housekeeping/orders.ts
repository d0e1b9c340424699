import { OrderKind } from '@/records/orderKind'
import type { ServiceOrder } from './replies'

export type CustomerAction = 'pay' | 'cancel' | 'requestRefund' | 'confirm' | 'review'
export type MerchantAction = 'start' | 'finish' | 'refund'
type ActionsByRole = { customer: CustomerAction; merchant: MerchantAction }

interface OrderView<Role extends keyof ActionsByRole> {
  /** The status in words. Missing if a button already says what happens next. */
  statusText?: string
  /** Button texts, keyed by action. The main action comes last. */
  actions?: { readonly [Action in ActionsByRole[Role]]?: string }
}

const requestRefund = '申请退款'

/** What the customer and the merchant see of an order, keyed by its status. */
export const orderViews: {
  readonly [status: string]: { customer: OrderView<'customer'>; merchant: OrderView<'merchant'> }
} = {
  0: { customer: { statusText: '已取消' }, merchant: { statusText: '已取消' } },
  1: { customer: { actions: { cancel: '取消订单', pay: '去支付' } }, merchant: { statusText: '待支付' } },
  2: { customer: { statusText: '已支付', actions: { requestRefund } }, merchant: { actions: { start: '去服务' } } },
  3: {
    customer: { statusText: '服务中', actions: { requestRefund } },
    merchant: { statusText: '服务中', actions: { finish: '确认完成' } },
  },
  4: { customer: { actions: { requestRefund, confirm: '待确认' } }, merchant: { statusText: '待用户确认' } },
  5: { customer: { actions: { review: '去评价' } }, merchant: { statusText: '待评价' } },
  6: { customer: { statusText: '已评价' }, merchant: { statusText: '已评价' } },
  7: { customer: { statusText: '退款中' }, merchant: { actions: { refund: '退款申请' } } },
  8: { customer: { statusText: '已退款' }, merchant: { statusText: '已退款' } },
}

/** Returns the status text and the actions of an order. Both are empty if the app doesn't know the status. */
export function getOrderView<Role extends keyof ActionsByRole>({ status }: ServiceOrder, role: Role) {
  const view: OrderView<Role> = orderViews[String(status)]?.[role] ?? {}
  const { statusText = '', actions = {} } = view
  return { statusText, actions: Object.entries(actions) as [ActionsByRole[Role], string][] }
}

/** Shows the new status of an order in a list, before the list has been reloaded. */
export function setOrderStatusInList(
  list: { rows: ServiceOrder[]; markRowMoved: () => void },
  order: ServiceOrder,
  status: number,
) {
  list.rows = list.rows.map((row) => (row.id === order.id ? { ...row, status } : row))
  list.markRowMoved()
}

/** Returns the fields that a payment for an order needs. */
export const createOrderPayment = ({ id, price }: ServiceOrder) => ({
  orderid: id,
  money: price,
  order_type: OrderKind.housekeeping,
})
