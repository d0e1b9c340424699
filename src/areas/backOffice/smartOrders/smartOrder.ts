import { OrderKind } from '@/records/orderKind'
import type { OrderStatus } from '@/records/orderStatus'
import { SmartOrderState } from '@/records/smartOrderState'
import type { SmartOrder } from './replies'

const listStatuses: Readonly<Record<number, OrderStatus>> = {
  [SmartOrderState.open]: { label: '待接单', progress: 'active' },
  [SmartOrderState.taken]: { label: '已接单', progress: 'active' },
  [SmartOrderState.priced]: { label: '待付款', progress: 'unpaid' },
  [SmartOrderState.paid]: { label: '待评价', progress: 'active' },
  [SmartOrderState.done]: { label: '已完成', progress: 'over' },
}
/** Returns a smart order's status for the customer's list. Undefined if the app doesn't know the status. */
export const findSmartOrderStatus = ({ order_status }: SmartOrder) => listStatuses[Number(order_status)]
/** Status labels for the customer's details page of a smart order, keyed by `SmartOrderState`. */
export const smartOrderDetailLabels = { 1: '未接单', 2: '已接单', 3: '待付款', 4: '待评价', 5: '已完成' }

/**
 * Returns the request fields for paying a smart order. All pages must send the same fields. The app compares the fields
 * to detect that the user has already paid the order on another page.
 */
export const getSmartOrderPaymentFields = ({ id, order_price }: SmartOrder) => ({
  orderid: id,
  money: order_price,
  order_type: OrderKind.smartOrder,
})
