import { OrderKind } from '@/records/orderKind'
import type { SmartOrder } from './replies'

/** Status labels for the customer's list of smart orders, keyed by `SmartOrderState`. */
export const smartOrderListLabels = { 1: '待接单', 2: '已接单', 3: '待付款', 4: '待评价', 5: '已完成' }
/** Status labels for the customer's page about a single smart order. */
export const smartOrderDetailLabels = { ...smartOrderListLabels, 1: '未接单' }

/**
 * Returns the request fields for paying a smart order. All pages must send the same fields. The app compares the fields
 * to detect that the user has already paid the order on another page.
 */
export const getSmartOrderPaymentFields = ({ id, order_price }: SmartOrder) => ({
  orderid: id,
  money: order_price,
  order_type: OrderKind.smartOrder,
})
