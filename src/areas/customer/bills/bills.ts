import { toText } from '@/common/coerce'
import { orderStatusLabels } from '@/records/order'
import { OrderState } from '@/records/orderState'
import type { BillRecord } from './replies'

/** Order status labels on the pages for bills and commissions. Refunded orders have no label there. */
export const billOrderStatusLabels = {
  ...orderStatusLabels,
  [OrderState.returning]: '退货中',
  [OrderState.refunded]: '',
}

/** Returns the category of a bill, such as shopping. Bills without a category show their payment method instead. */
export const getBillTitle = ({ classify, pay_type }: BillRecord) => toText(classify?.name) || toText(pay_type)
