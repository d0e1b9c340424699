import { toText } from '@/common/coerce'
import { orderStatusLabels } from '@/records/order'
import type { BillRecord } from './replies'

/** How the order behind a bill stands. */
export const orderStates = { ...orderStatusLabels, 6: '退货中', 8: '' }

export const titleOf = ({ classify, pay_type }: BillRecord) => toText(classify?.name) || toText(pay_type)
