import { truncateSumToCents, roundSumToCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { givesCredit, periodText } from '../suppliers'
import type { Road } from './roads'
import type { FormLine } from './snapshot'

/** How long one may take to pay, in days; and how many it is where nobody chooses. */
export function periodsFor(road: Road, type: Numeric | null | undefined) {
  const credit = givesCredit(type)
  const reserved = [5, 10, 15, 20, 25, 30]
  const lent = [30, 60, 90, 180]
  if (road === 'salesman') return { days: [1, ...reserved], usual: 30 }
  if (road === 'factory') return { days: credit ? [0, ...lent] : reserved, usual: undefined }
  return credit ? { days: lent, usual: 180 } : { days: reserved, usual: 30 }
}
export const periodChoices = (days: readonly number[]) => days.map((value) => ({ text: periodText(value), value }))

/** What an order will cost, in cents, as far as one can tell before the supplier has looked at it. */
export function estimate(road: Road, lines: readonly FormLine[]) {
  const priced = lines.map(({ price, count }) => [price, count] as const)
  const total = road === 'dealer' ? roundSumToCents(priced) : truncateSumToCents(priced)
  const deposit = truncateSumToCents(lines.map(({ start_num, count }) => [start_num, count]))
  const freight = truncateSumToCents(lines.map(({ postage, count }) => [postage, count]))
  return { total, deposit, freight, rest: total - deposit }
}
