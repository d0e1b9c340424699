import { textOf } from '@/common/given'
import { orderWords } from '@/records/order'
import type { BillRecord } from './replies'

/** How the order behind a bill stands. */
export const orderStates = { ...orderWords, 6: '退货中', 8: '' }

export const titleOf = ({ classify, pay_type }: BillRecord) => textOf(classify?.name) || textOf(pay_type)
