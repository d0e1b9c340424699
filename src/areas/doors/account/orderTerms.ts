import { truncateSumToCents, toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'

/** The terms that a supplier sets when reviewing an order request. Amounts are in yuan. */
export interface OrderTerms {
  /** Deposit. */
  use_deposit: Numeric
  /** Final payment. */
  use_small_balance: Numeric
  /** Logistics fee, which isn't part of the order's total. */
  use_postage: Numeric
  /** Number of days that the buyer has for the final payment. 0: the buyer pays everything at once. */
  credit_time: Numeric
}

/** Returns the deposit including the logistics fee, and the order's total without that fee. Both are in yuan. */
export const getOrderTotals = ({ use_deposit, use_small_balance, use_postage }: Omit<OrderTerms, 'credit_time'>) => ({
  depositWithFee: toYuan(truncateSumToCents([[use_deposit], [use_postage]])),
  total: toYuan(truncateSumToCents([[use_deposit], [use_small_balance]])),
})

/** Rounds an amount that the user has entered to whole cents. Negative amounts become 0. */
export const normalizeYuanInput = (text: string) => toYuan(Math.max(0, toCents(text)))

/** Returns an error message if the terms aren't valid, otherwise an empty string. */
export function findTermsError(terms: OrderTerms) {
  if (toCents(terms.use_deposit) <= 0) return '订金需大于0'
  const hasPaymentPeriod = Number(terms.credit_time) > 0
  const minFinalPaymentInCents = hasPaymentPeriod ? 1 : 0
  if (toCents(terms.use_small_balance) < minFinalPaymentInCents) return '尾款需大于0'
  return toCents(terms.use_postage) < 0 ? '运费需大于0' : ''
}
