import { toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { addYuan } from '../orders'

/** The terms that a supplier sets when reviewing an order request. Amounts are in yuan. */
export interface OrderTerms {
  /** Deposit. */
  use_deposit: Numeric
  /** Final payment. */
  use_small_balance: Numeric
  /** Logistics fee, which isn't part of the order's total. */
  use_postage: Numeric
  /** Number of days that the buyer has for the final payment, or 0 if the buyer pays everything at once. */
  credit_time: Numeric
}

/** Returns two sums in yuan: the deposit plus the logistics fee, and the order's total without the logistics fee. */
export const getOrderTotals = ({ use_deposit, use_small_balance, use_postage }: Omit<OrderTerms, 'credit_time'>) => ({
  depositWithFee: addYuan(use_deposit, use_postage),
  total: addYuan(use_deposit, use_small_balance),
})

/** Rounds an amount entered by the user to whole cents. Negative amounts become 0. */
export const normalizeYuanInput = (text: string) => toYuan(Math.max(0, toCents(text)))

/** Returns an error message, or an empty string if the terms are valid. */
export function findOrderTermsError(terms: OrderTerms) {
  if (toCents(terms.use_deposit) <= 0) return '订金需大于0'

  // Without a payment period, the dealer pays everything at once, so the final payment can be 0.
  const hasPaymentPeriod = Number(terms.credit_time) > 0
  const finalPaymentInCents = toCents(terms.use_small_balance)
  const isFinalPaymentValid = hasPaymentPeriod ? finalPaymentInCents > 0 : finalPaymentInCents >= 0
  if (!isFinalPaymentValid) return '尾款需大于0'

  return toCents(terms.use_postage) < 0 ? '运费需大于0' : ''
}
