/** A name or number to mask before other users see it. A missing value becomes an empty string. */
type Maskable = string | number | null | undefined

/** Masks a phone number: 1380****0001. Templates use this function without an import, so its name is fixed. */
export function $MdrPhone(phone: Maskable) {
  const text = String(phone ?? '')
  if (!text) return ''
  return `${text.slice(0, 4)}****${text.slice(-4)}`
}

/** Masks the four digits in the middle of a mobile phone number: 138****0001. */
export function maskPhone(phone: Maskable) {
  const text = String(phone ?? '')
  if (!text) return ''
  return `${text.slice(0, 3)}****${text.slice(7)}`
}

/** Masks a bank card number except for its last four digits: **** **** **** 1010. */
export function maskCard(cardNumber: Maskable) {
  const digits = String(cardNumber ?? '').replace(/\s/g, '')
  if (!digits) return ''
  return `**** **** **** ${digits.slice(-4)}`
}

/** Masks a name except for its first and last character: 欧**满. Names with two characters only keep the first: 林*. */
export function maskName(name: Maskable) {
  const characters = Array.from(String(name ?? ''))
  if (!characters.length) return ''
  if (characters.length < 3) return `${characters[0]}*`
  const lastIndex = characters.length - 1
  return characters.map((character, index) => (index === 0 || index === lastIndex ? character : '*')).join('')
}
