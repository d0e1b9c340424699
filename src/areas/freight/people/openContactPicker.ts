import { arrayOrEmpty, toText } from '@/common/coerce'
import { normalizePhone } from '@/common/normalizeInput'
import { getContacts, type PhoneContact } from '@/platform/phone'
import type { FreightContact } from '@/records/freight'
import { push } from '@/runtime'

/** The contacts that the contact picker shows. The list is too long and too private to pass it in the page's URL. */
let loadedContacts: readonly PhoneContact[] = []
/** Returns the contacts that `openContactPicker` has read from the phone. */
export const getLoadedPhoneContacts = () => loadedContacts

/**
 * Opens a page where the user chooses a contact from the phone's address book as the sender, recipient or driver.
 * `party` is a `freightParty`. Call `applyChoiceOnReturn` to receive the contact.
 */
export async function openContactPicker(party: number) {
  const contacts = await getContacts()
  if (!contacts) return
  loadedContacts = contacts
  await push('pages/my/driverorder/address-book', { type: party })
}

/** Converts contacts from the phone's address book. Keeps only the first phone number of each contact. */
export function toFreightContacts(phoneContacts: unknown): FreightContact[] {
  return arrayOrEmpty<PhoneContact>(phoneContacts).map(({ displayName, phoneNumbers }, index) => {
    const firstNumber = arrayOrEmpty(phoneNumbers)[0]?.value
    return {
      id: index,
      name: toText(displayName) || '未命名',
      phone: normalizePhone(toText(firstNumber)),
      img: '',
    }
  })
}
