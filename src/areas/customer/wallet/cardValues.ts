import type { Numeric } from '@/common/numeric'

/** Suggested values for a new stored-value card, in yuan. Buyers can also enter a different value. */
export const cardValueChoices = [100, 200, 300, 500, 1000]

/** Returns whether the shop sells stored-value cards of this value: 1 to 1000 yuan. */
export function isValidCardValue(yuan: Numeric) {
  const isPlainNumber = /^\d+(\.\d+)?$/.test(String(yuan))
  return isPlainNumber && Number(yuan) >= 1 && Number(yuan) <= 1000
}
