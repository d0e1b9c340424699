import { isSameNumber } from '@/common/numeric'
import type { FreightAddress, FreightContact } from '@/records/freight'
import { onShow } from '@/runtime'
import { persist } from '@/runtime/persist'
import { store } from '@/store'
import { freightParty } from './freightParty'

/** A value that the user chooses on a separate page. The store passes the value back to the previous page. */
interface StoredChoice<Value> {
  get: () => Value
  set: (value: Value) => void
  /** Apply each chosen value only once. Otherwise, it would overwrite the user's later changes. */
  applyOnce?: true
}

/** The addresses that the user has chosen for a new freight order, keyed by `freightParty`. */
export const chosenAddresses: Record<number, StoredChoice<FreightAddress>> = {
  [freightParty.sender]: { get: () => store.send_address, set: store.sendaddress },
  [freightParty.recipient]: { get: () => store.get_user_address, set: store.getuseraddress },
}

/**
 * Updates the address chosen for a new freight order if the user has corrected it in the address book. Otherwise, the
 * order would contain the old address.
 */
export function updateChosenFreightAddress(party: number, savedAddresses: readonly FreightAddress[]) {
  const chosenAddress = chosenAddresses[party]
  const chosenId = chosenAddress?.get().id
  if (!chosenAddress || !chosenId) return
  const correctedAddress = savedAddresses.find(({ id }) => isSameNumber(id, chosenId))
  if (correctedAddress) chosenAddress.set(correctedAddress)
}

/**
 * The contacts that the user has chosen from the phone's address book, keyed by `freightParty`. Senders and recipients
 * are filled into the address form, and the driver into the form for a new freight order.
 */
export const chosenContacts: Record<number, StoredChoice<Partial<FreightContact>>> = {
  [freightParty.sender]: { get: () => store.fahuoUser, set: store.setFahuoUser, applyOnce: true },
  [freightParty.recipient]: { get: () => store.shouhuoUser, set: store.setShouhuoUser, applyOnce: true },
  [freightParty.driver]: { get: () => store.tuijianUser, set: store.setTuijianUser, applyOnce: true },
}

/**
 * Clears the contacts that the user has chosen in the address form. Call this when the user leaves the form. Otherwise,
 * the next address form would contain the same contact.
 */
export function clearAddressFormContacts() {
  chosenContacts[freightParty.sender]!.set({})
  chosenContacts[freightParty.recipient]!.set({})
}

/**
 * Calls `applyValue` each time the user returns to this page after choosing a value on another page:
 *
 *     applyChoiceOnReturn(chosenContacts[freightParty.driver], ({ name, phone }) => …)
 */
export function applyChoiceOnReturn<Value extends object>(
  choice: StoredChoice<Value> | undefined,
  applyValue: (value: Value) => void,
) {
  let appliedValue: Value | undefined

  // Persist the applied value in case the phone closes the app. After a restart, the store contains a copy of the
  // chosen value, so compare the values as JSON.
  persist({
    get appliedJson() {
      return JSON.stringify(appliedValue)
    },
    set appliedJson(savedJson) {
      const storedValue = choice?.get()
      if (JSON.stringify(storedValue) === savedJson) appliedValue = storedValue
    },
  })

  onShow(() => {
    const value = choice?.get()
    const hasValue = value && Object.keys(value).length > 0
    if (!hasValue) return
    const isAlreadyApplied = value === appliedValue
    if (choice?.applyOnce && isAlreadyApplied) return
    appliedValue = value
    applyValue(value)
  })
}
