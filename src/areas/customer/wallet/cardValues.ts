import type { Numeric } from '@/common/numeric'

/** Values in yuan that buyers of a stored-value card can choose from. They can also type another value. */
export const cardValueChoices = [100, 200, 300, 500, 1000]

/** Returns whether users can buy a stored-value card with this value in yuan. */
export function isValidCardValue(yuan: Numeric) {
  const isPlainNumber = /^\d+(\.\d+)?$/.test(String(yuan))
  return isPlainNumber && Number(yuan) >= 1 && Number(yuan) <= 1000
}
