/** What counts of a typed number: digits with one dot, which Chinese keyboards write as "。", and only so many behind it. */
export function normalizeNumber(text: string, decimals = Infinity) {
  const [whole = '', ...rest] = text
    .replace(/[０-９]/g, (digit) => digit.normalize('NFKC'))
    .replace(/[。．]/g, '.')
    .replace(/[^\d.]/g, '')
    .split('.')
  return rest.length ? `${whole || 0}.${rest.join('').slice(0, decimals)}` : whole
}

/** The digits of a typed number or code, also full-width ones. What it was copied with goes. */
export const normalizeDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '')

/** The same for a phone number. Contacts and autofill write the country before it. */
export const normalizePhone = (text: string) => normalizeDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

/**
 * Cleans a field while it is typed into, and gives its text. While a word is still being composed it gives nothing where
 * something has to go: the keyboard would add the word to what replaced it. `compositionend` cleans that.
 */
export function normalizeField(event: Event, clean: (text: string) => string) {
  const input = event.target as HTMLInputElement
  const text = clean(input.value)
  if (text === input.value) return text
  return (event as InputEvent).isComposing ? undefined : (input.value = text)
}
