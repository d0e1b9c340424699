/** One key of the page's own keypad, added to the amount so far. Cents are the smallest coin. */
export function appendToAmount(amount: string, key: string) {
  if (key === '.') return amount && !amount.includes('.') ? `${amount}.` : amount
  if (!amount && key === '0') return '0.'
  return /\.\d\d$/.test(amount) ? amount : amount + key
}
