import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { ShopBill } from './replies'

/** The subsidised part of a coupon, in cents; 0 where there is none. */
export const subsidyOf = ({ subsidy }: Pick<ShopBill, 'subsidy'>) => toCents(subsidy)

/**
 * What a row of a merchant's bills shows as its amount, in cents; `paid` is the amount of a bill without coupon, which
 * each list takes from another field. A coupon that the customer had bought has two sums of its own in its place.
 */
export function amountOf(bill: ShopBill, paid: Numeric | null | undefined) {
  const coupon = Number(bill.is_coupon ?? 0)
  if (coupon === 0) return toCents(paid)
  return coupon === 1 && subsidyOf(bill) ? toCents(bill.order_price) + subsidyOf(bill) : undefined
}
