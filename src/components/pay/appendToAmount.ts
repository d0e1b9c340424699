/** Appends a key of the keypad to the amount. Returns the same amount if the key would make it invalid, such as "1.234". */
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
