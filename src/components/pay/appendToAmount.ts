/** Appends a digit or a decimal point to an amount, unless the result would be invalid, such as "1.234" or "1..". */
export function appendToAmount(amount: string, key: string) {
  if (key === '.') {
    const canAddPoint = amount !== '' && !amount.includes('.')
    return canAddPoint ? `${amount}.` : amount
  }
  // An amount that starts with 0 needs a decimal point next, so add it right away.
  if (amount === '' && key === '0') return '0.'
  const hasTwoDecimals = /\.\d\d$/.test(amount)
  return hasTwoDecimals ? amount : amount + key
}
