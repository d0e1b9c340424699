import { textOf } from '@/common/given'
import { labelOf } from '@/common/labelOf'
import type { Numeric } from '@/common/same'
import { underWay, type FreightOrder } from '@/records/freight'
import type { QueryValues } from '@/runtime/address'
import type { PagePath } from '@/runtime/pages'

/** Whether a sum is paid, said from the moment it is due. */
export const paidMark = ({ status }: FreightOrder, paid: Numeric | undefined) =>
  Number(status) >= underWay ? labelOf({ 0: '(未支付)', 1: '(已支付)' }, paid) : ''

/** The page of an order's way: `type` 1 records it, 2 shows it. */
export const wayOf = ({ id, order_id }: FreightOrder, type: 1 | 2): [PagePath, QueryValues] => [
  'pages/my/driverorder/trajectories',
  { orderId: order_id, type, id },
]

/** 周** */
export const firstLetter = (name: string | null | undefined) => textOf(name) && `${[...textOf(name)][0]}**`
/** 138****0001; what isn't simply a number stays as it is. */
export const middleHidden = (phone: Numeric | null | undefined) =>
  String(phone ?? '').replace(/^(\d{3})\d+(\d{4})$/, '$1****$2')
