import { toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import { freightUnderWay, type FreightOrder } from '@/records/freight'
import type { PagePath } from '@/runtime/pages'
import type { QueryValues } from '@/runtime/pageUrl'

/**
 * Returns "paid" or "unpaid" in Chinese for an amount of a freight order. Returns an empty string before the shipment
 * is on its way, because no payment is due until then.
 */
export function getFreightPaymentLabel(order: FreightOrder, paymentStatus: Numeric | undefined) {
  // The status number grows with the progress of the order.
  const isPaymentDue = Number(order.status) >= freightUnderWay
  return isPaymentDue ? getCodeLabel({ 0: '(未支付)', 1: '(已支付)' }, paymentStatus) : ''
}

/** Returns the path and query of the page that records a shipment's route (type 1) or shows it (type 2). */
export const getFreightRoutePage = ({ id, order_id }: FreightOrder, type: 1 | 2): [PagePath, QueryValues] => [
  'pages/my/driverorder/trajectories',
  { orderId: order_id, type, id },
]

/** Replaces a person's given name with asterisks: "周德海" becomes "周**". */
export function maskGivenName(name: string | null | undefined) {
  // A Chinese name starts with the family name, which is usually one character.
  const [firstCharacter] = toText(name)
  return firstCharacter ? `${firstCharacter}**` : ''
}

/** Replaces the middle digits of a phone number: "138****0001". Numbers with other characters stay unchanged. */
export const maskPhoneMiddle = (phone: Numeric | null | undefined) =>
  String(phone ?? '').replace(/^(\d{3})\d+(\d{4})$/, '$1****$2')
