import { getTotalInCentsRoundedDown, getRoundedTotalInCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { canBuyOnCredit, formatPaymentPeriod } from '../suppliers'
import type { OrderFormLine } from './cartSnapshot'
import type { SalesChannel } from './salesChannel'

/**
 * Returns the payment periods, in days, that the buyer can choose. 0 means immediate payment. If `defaultDays` is
 * undefined, the buyer has to choose a period.
 */
export function getPaymentPeriods(channel: SalesChannel, supplierType: Numeric | null | undefined) {
  const reservationPeriods = [5, 10, 15, 20, 25, 30]
  const creditPeriods = [30, 60, 90, 180]
  if (channel === 'salesman') return { days: [1, ...reservationPeriods], defaultDays: 30 }

  const buysOnCredit = canBuyOnCredit(supplierType)
  if (channel === 'factory') {
    return { days: buysOnCredit ? [0, ...creditPeriods] : reservationPeriods, defaultDays: undefined }
  }
  if (buysOnCredit) return { days: creditPeriods, defaultDays: 180 }
  return { days: reservationPeriods, defaultDays: 30 }
}

export const toPeriodChoices = (periods: readonly number[]) =>
  periods.map((days) => ({ text: formatPaymentPeriod(days), value: days }))

/** Estimates the amounts of an order. The supplier can still change them when reviewing the order. */
export function estimateOrderAmounts(channel: SalesChannel, lines: readonly OrderFormLine[]) {
  const prices = lines.map(({ price, quantity }) => [price, quantity] as const)
  const deposits = lines.map(({ start_num: deposit, quantity }) => [deposit, quantity] as const)
  const shippingFees = lines.map(({ postage, quantity }) => [postage, quantity] as const)

  // Round the dealers' total to whole cents, as in their cart. For all other amounts, drop fractions of a cent.
  const totalCents = channel === 'dealer' ? getRoundedTotalInCents(prices) : getTotalInCentsRoundedDown(prices)
  const depositCents = getTotalInCentsRoundedDown(deposits)
  return {
    totalCents,
    depositCents,
    shippingFeeCents: getTotalInCentsRoundedDown(shippingFees),
    finalPaymentCents: totalCents - depositCents,
  }
}
