import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { ShopBill } from './replies'

/** Returns how much a subsidised coupon took off the price, in cents. Returns 0 for all other bills. */
export const getSubsidyInCents = ({ subsidy }: Pick<ShopBill, 'subsidy'>) => toCents(subsidy)

/**
 * Returns the amount that a merchant's list shows for a bill, in cents. If the customer used no coupon, that is
 * `amountWithoutCoupon`. Returns undefined if the customer had bought the coupon, because the list then shows two
 * calculations instead of one amount.
 */
export function findBillAmountInCents(bill: ShopBill, amountWithoutCoupon: Numeric | null | undefined) {
  const couponFlag = Number(bill.is_coupon ?? 0)
  if (couponFlag === 0) return toCents(amountWithoutCoupon)
  const subsidy = getSubsidyInCents(bill)
  if (couponFlag !== 1 || subsidy === 0) return undefined
  return toCents(bill.order_price) + subsidy
}
