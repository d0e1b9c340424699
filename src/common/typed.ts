/** What counts of a typed number: digits with one dot, and only so many behind it. */
export function typedNumber(text: string, decimals = Infinity) {
  const [whole = '', ...rest] = text.replace(/[^\d.]/g, '').split('.')
  return rest.length ? `${whole || 0}.${rest.join('').slice(0, decimals)}` : whole
}
