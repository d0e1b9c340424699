import { arrayOrEmpty, toText } from '@/common/coerce'
import { getContacts, type PhoneContact } from '@/platform/phone'
import type { FreightContact } from '@/records/freight'
import { push } from '@/runtime'

/** A whole address book is too long for a page's address, and no business of who reads that. */
let book: readonly PhoneContact[] = []
export const bookOfPhone = () => book

/** Lets the user choose somebody from his phone's address book; `useHandback` gets him. */
export async function chooseContact(type: number) {
  const all = await getContacts()
  if (!all) return
  book = all
  await push('pages/my/driverorder/address-book', { type })
}

export const readContacts = (contacts: unknown): FreightContact[] =>
  arrayOrEmpty<PhoneContact>(contacts).map(({ displayName, phoneNumbers }, id) => ({
    id,
    name: toText(displayName) || '未命名',
    phone: toText(arrayOrEmpty(phoneNumbers)[0]?.value).replaceAll(' ', ''),
    img: '',
  }))
