import { toText } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import { freightUnderWay, type FreightOrder } from '@/records/freight'
import type { QueryValues } from '@/runtime/pageUrl'
import type { PagePath } from '@/runtime/pages'

/** Whether a sum is paid, said from the moment it is due. */
export const getPaidLabel = ({ status }: FreightOrder, paid: Numeric | undefined) =>
  Number(status) >= freightUnderWay ? getLabel({ 0: '(未支付)', 1: '(已支付)' }, paid) : ''

/** The page of an order's way: `type` 1 records it, 2 shows it. */
export const getTrackPage = ({ id, order_id }: FreightOrder, type: 1 | 2): [PagePath, QueryValues] => [
  'pages/my/driverorder/trajectories',
  { orderId: order_id, type, id },
]

/** 周** */
export const maskGivenName = (name: string | null | undefined) => toText(name) && `${[...toText(name)][0]}**`
/** 138****0001; what isn't simply a number stays as it is. */
export const maskPhoneMiddle = (phone: Numeric | null | undefined) =>
  String(phone ?? '').replace(/^(\d{3})\d+(\d{4})$/, '$1****$2')
