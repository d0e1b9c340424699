/**
 * Converts user input to a plain decimal number with a limited number of decimals. Accepts full-width digits and "。" as
 * a decimal point, since Chinese keyboards produce both of them.
 */
export function normalizeNumber(text: string, maxDecimals = Infinity) {
  const [integer = '', ...decimals] = text
    .replace(/[０-９]/g, (digit) => digit.normalize('NFKC'))
    .replace(/[。．]/g, '.')
    .replace(/[^\d.]/g, '')
    .split('.')
  const hasDecimalPoint = decimals.length > 0
  return hasDecimalPoint ? `${integer || 0}.${decimals.join('').slice(0, maxDecimals)}` : integer
}

/** Removes everything except digits, for example the spaces in a copied number. Converts full-width digits, too. */
export const normalizeDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

/** Removes everything except digits, and the country code that address books and autofill add to a mobile number. */
export const normalizePhone = (text: string) => normalizeDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

/**
 * Normalizes the text of an input field while the user is typing, and returns the result.
 *
 * Returns undefined if the text needs a change, but the user is still composing a Chinese character. Changing the field
 * at that moment would duplicate the character. Call this function again on the `compositionend` event.
 */
export function normalizeTypedText(event: Event, normalize: (text: string) => string) {
  const input = event.target as HTMLInputElement
  const text = normalize(input.value)
  if (text === input.value) return text
  if ((event as InputEvent).isComposing) return undefined
  input.value = text
  return text
}
