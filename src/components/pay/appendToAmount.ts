/** Returns the amount after a key of the keypad was tapped. Ignores keys that don't fit, such as a third decimal place. */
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
