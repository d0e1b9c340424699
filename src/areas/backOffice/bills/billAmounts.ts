import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { ShopBill } from './replies'

/** Returns the discount from a subsidised coupon, in cents. Returns 0 if the customer didn't use such a coupon. */
export const getSubsidyInCents = ({ subsidy }: Pick<ShopBill, 'subsidy'>) => toCents(subsidy)

/**
 * Returns the amount to show in a list of bills, in cents. If the customer didn't use a coupon, this is
 * `amountWithoutCoupon`. Returns undefined for a bought coupon, because the list then shows two calculations instead.
 */
export function findBillAmountInCents(bill: ShopBill, amountWithoutCoupon: Numeric | null | undefined) {
  const couponStatus = Number(bill.is_coupon ?? 0)
  if (couponStatus === 0) return toCents(amountWithoutCoupon)
  const subsidy = getSubsidyInCents(bill)
  const hasSubsidisedCoupon = couponStatus === 1 && subsidy !== 0
  return hasSubsidisedCoupon ? toCents(bill.order_price) + subsidy : undefined
}
