/** Appends a digit or decimal point to an amount. Ignores the key if the amount would become invalid, as in "1.234". */
export function appendToAmount(amount: string, key: string) {
  if (key === '.') {
    const canAddPoint = amount !== '' && !amount.includes('.')
    return canAddPoint ? `${amount}.` : amount
  }
  // After a leading zero, only decimal places make sense.
  if (!amount && key === '0') return '0.'
  const hasTwoDecimals = /\.\d\d$/.test(amount)
  return hasTwoDecimals ? amount : amount + key
}
