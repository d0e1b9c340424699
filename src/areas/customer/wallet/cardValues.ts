import type { Numeric } from '@/common/numeric'

/** Values in yuan that the app offers for stored-value cards. Users can also type a value of their own. */
export const cardValueChoices = [100, 200, 300, 500, 1000]

/** Returns whether users can buy a stored-value card with this value in yuan. */
export function isValidCardValue(yuan: Numeric) {
  const isPlainNumber = /^\d+(\.\d+)?$/.test(String(yuan))
  return isPlainNumber && Number(yuan) >= 1 && Number(yuan) <= 1000
}
