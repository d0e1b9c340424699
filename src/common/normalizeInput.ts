const isIPhone = () => /iPhone/.test(navigator.userAgent)

/**
 * Converts user input to a plain decimal number with up to `maxDecimals` decimals. Accepts full-width digits and "。" as
 * a decimal point, because Chinese keyboards produce both.
 */
export function normalizeNumber(text: string, maxDecimals = Infinity) {
  // The number keypad of an iPhone has a comma instead of a point if the phone's region uses decimal commas. On other
  // phones, and before three digits, a comma is a thousands separator.
  const replacementForLastComma = isIPhone() ? '.' : ''
  const plainText = text
    .replace(/[０-９]/g, (digit) => digit.normalize('NFKC'))
    .replace(/[。．]/g, '.')
    .replace(/[^\d.,]/g, '')
    .replace(/,(?=\d{0,2}$)/, replacementForLastComma)
    .replaceAll(',', '')
  const [integer = '', ...partsAfterPoint] = plainText.split('.')
  const hasDecimalPoint = partsAfterPoint.length > 0
  if (!hasDecimalPoint) return integer
  const decimals = partsAfterPoint.join('').slice(0, maxDecimals)
  return `${integer || 0}.${decimals}`
}

/** Removes everything except digits, such as the spaces in a copied number. Also converts full-width digits. */
export const normalizeDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

/** Reduces a phone number to its digits. Removes China's country code, which address books add to mobile numbers. */
export const normalizePhone = (text: string) => normalizeDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

/**
 * Corrects the text of an input field while the user is typing, and returns the corrected text.
 *
 * Returns undefined if the text needs a correction, but the user is still composing a Chinese character. Changing the
 * field at that moment would duplicate the character. Call this function again on the `compositionend` event.
 */
export function normalizeInputField(event: Event, normalize: (text: string) => string) {
  const input = event.target as HTMLInputElement
  const text = normalize(input.value)
  if (text === input.value) return text
  if ((event as InputEvent).isComposing) return undefined
  input.value = text
  return text
}
