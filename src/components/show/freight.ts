import { toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import { freightUnderWay, type FreightOrder } from '@/records/freight'
import type { QueryValues } from '@/runtime/pageUrl'
import type { PagePath } from '@/runtime/pages'

/**
 * Returns a label that says whether an amount of a freight order is paid. Returns an empty string if no payment is due
 * yet, because the shipment isn't on its way.
 */
export function getPaidLabel({ status }: FreightOrder, paymentStatus: Numeric | undefined) {
  const isDue = Number(status) >= freightUnderWay
  return isDue ? getCodeLabel({ 0: '(未支付)', 1: '(已支付)' }, paymentStatus) : ''
}

/** Returns the path and query of the page that records (type 1) or shows (type 2) the route of a shipment. */
export const getRoutePageTarget = ({ id, order_id }: FreightOrder, type: 1 | 2): [PagePath, QueryValues] => [
  'pages/my/driverorder/trajectories',
  { orderId: order_id, type, id },
]

/** Replaces a person's given name with asterisks: "周德海" becomes "周**". */
export function maskGivenName(name: string | null | undefined) {
  const [familyName] = toText(name)
  return familyName ? `${familyName}**` : ''
}

/** Replaces the middle digits of a phone number: "138****0001". Numbers with other characters stay as they are. */
export const maskPhoneMiddle = (phone: Numeric | null | undefined) =>
  String(phone ?? '').replace(/^(\d{3})\d+(\d{4})$/, '$1****$2')
