/** What strangers may see of a name or a number. Nothing stays nothing. */
type Maskable = string | number | null | undefined

/** 1380****0001 */
export const $MdrPhone = (phone: Maskable) => {
  const text = String(phone ?? '')
  return text && `${text.slice(0, 4)}****${text.slice(-4)}`
}

/** 138****0001: for people who don't know the owner of the phone. */
export const maskPhone = (phone: Maskable) => {
  const text = String(phone ?? '')
  return text && `${text.slice(0, 3)}****${text.slice(7)}`
}

/** The last four digits of a card. */
export const maskCard = (card: Maskable) => {
  const text = String(card ?? '').replace(/\s/g, '')
  return text && `**** **** **** ${text.slice(-4)}`
}

/** 林**满: the first and the last letter stay, of short names only the first. */
export function maskName(name: Maskable) {
  const letters = [...String(name ?? '')]
  if (letters.length < 3) return letters.length ? `${letters[0]}*` : ''
  return letters.map((letter, at) => (at && at < letters.length - 1 ? '*' : letter)).join('')
}
