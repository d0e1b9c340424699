/**
 * A name or number that is partly replaced by "*" when other users see it. A missing value results in an empty string.
 */
type Maskable = string | number | null | undefined

/** Masks a phone number: 1380****0001. The name `$MdrPhone` is fixed, because templates use it without an import. */
export const $MdrPhone = (phone: Maskable) => {
  const text = String(phone ?? '')
  return text && `${text.slice(0, 4)}****${text.slice(-4)}`
}

/** Masks a phone number for strangers, with one digit less than `$MdrPhone`: 138****0001. */
export const maskPhone = (phone: Maskable) => {
  const text = String(phone ?? '')
  return text && `${text.slice(0, 3)}****${text.slice(7)}`
}

/** Masks a bank card number except for the last four digits. */
export const maskCard = (cardNumber: Maskable) => {
  const digits = String(cardNumber ?? '').replace(/\s/g, '')
  return digits && `**** **** **** ${digits.slice(-4)}`
}

/**
 * Masks a name except for its first and last character: 欧**满. Names with two characters only keep the first one: 林*.
 */
export function maskName(name: Maskable) {
  const characters = [...String(name ?? '')]
  if (!characters.length) return ''
  if (characters.length < 3) return `${characters[0]}*`
  const lastIndex = characters.length - 1
  return characters.map((character, index) => (index === 0 || index === lastIndex ? character : '*')).join('')
}
