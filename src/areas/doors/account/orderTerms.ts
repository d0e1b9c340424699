import { truncateSumToCents, toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'

/** What a supplier asks for an order, in yuan. */
export interface OrderTerms {
  use_deposit: Numeric
  use_small_balance: Numeric
  /** For the depot's supervision: it is paid besides, and no part of the total. */
  use_postage: Numeric
  /** In how many days the rest is due. Without any, all may be paid at once. */
  credit_time: Numeric
}

export const getOrderTotals = ({ use_deposit, use_small_balance, use_postage }: Omit<OrderTerms, 'credit_time'>) => ({
  deposit: toYuan(truncateSumToCents([[use_deposit], [use_postage]])),
  total: toYuan(truncateSumToCents([[use_deposit], [use_small_balance]])),
})

/** An amount that was typed by itself: to the nearest cent, and not below nothing. */
export const normalizeYuan = (text: string) => toYuan(Math.max(0, toCents(text)))

/** Why these terms can't be agreed to yet. */
export function findTermsError(terms: OrderTerms) {
  if (!(toCents(terms.use_deposit) > 0)) return '订金需大于0'
  const leastRest = Number(terms.credit_time) > 0 ? 1 : 0
  if (toCents(terms.use_small_balance) < leastRest) return '尾款需大于0'
  return toCents(terms.use_postage) < 0 ? '运费需大于0' : ''
}
