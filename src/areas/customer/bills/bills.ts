import { toText } from '@/common/coerce'
import { orderStatusLabels } from '@/records/order'
import type { BillRecord } from './replies'

/** Status labels for the order behind a bill or a commission. */
export const billOrderStatusLabels = { ...orderStatusLabels, 6: '退货中', 8: '' }

/** Returns the bill's category, such as shopping, or the payment method if the bill has no category. */
export const getBillTitle = ({ classify, pay_type }: BillRecord) => toText(classify?.name) || toText(pay_type)
