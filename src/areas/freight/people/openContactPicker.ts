import { arrayOrEmpty, toText } from '@/common/coerce'
import { getContacts, type PhoneContact } from '@/platform/phone'
import type { FreightContact } from '@/records/freight'
import { push } from '@/runtime'

/**
 * The phone's address book, as last read by `openContactPicker`. It's too long and too private to be part of the URL of
 * the contact picker.
 */
let loadedContacts: readonly PhoneContact[] = []
export const getLoadedPhoneContacts = () => loadedContacts

/**
 * Opens a page where the user picks a contact from the phone's address book. `party` is the `freightParty` that the
 * contact is for. Call `useReturnedChoice` to receive the contact.
 */
export async function openContactPicker(party: number) {
  const contacts = await getContacts()
  if (!contacts) return
  loadedContacts = contacts
  await push('pages/my/driverorder/address-book', { type: party })
}

/** Converts contacts from the phone's address book. Only the first phone number of each contact is used. */
export function toFreightContacts(phoneContacts: unknown): FreightContact[] {
  return arrayOrEmpty<PhoneContact>(phoneContacts).map(({ displayName, phoneNumbers }, index) => {
    const firstNumber = arrayOrEmpty(phoneNumbers)[0]?.value
    return {
      id: index,
      name: toText(displayName) || '未命名',
      phone: toText(firstNumber).replaceAll(' ', ''),
      img: '',
    }
  })
}
