import { isSameNumber } from '@/common/numeric'
import type { FreightAddress, FreightContact } from '@/records/freight'
import { onShow } from '@/runtime'
import { persist } from '@/runtime/persist'
import { store } from '@/store'
import { freightParty } from './freightParty'

/** A value that the user chooses on one page for use on the previous page. The store passes it between the pages. */
interface StoredChoice<Value> {
  get: () => Value
  set: (value: Value) => void
  /** Apply each choice only once, because the user may edit the filled-in fields afterwards. */
  applyOnce?: true
}

/** The addresses that the user has chosen for a new freight order, keyed by `freightParty`. */
export const chosenAddresses: Record<number, StoredChoice<FreightAddress>> = {
  [freightParty.sender]: { get: () => store.send_address, set: store.sendaddress },
  [freightParty.recipient]: { get: () => store.get_user_address, set: store.getuseraddress },
}

/**
 * Updates the address chosen for a new freight order if the user has corrected it in the address book. Otherwise, the
 * order would be sent with the old address.
 */
export function updateChosenAddress(party: number, savedAddresses: readonly FreightAddress[]) {
  const choice = chosenAddresses[party]
  const chosenId = choice?.get().id
  if (!choice || !chosenId) return
  const savedAddress = savedAddresses.find(({ id }) => isSameNumber(id, chosenId))
  if (savedAddress) choice.set(savedAddress)
}

/**
 * The contacts that the user has picked from the phone's address book, keyed by `freightParty`: for the address form of
 * a sender or recipient, or as a recommended driver.
 */
export const chosenContacts: Record<number, StoredChoice<Partial<FreightContact>>> = {
  [freightParty.sender]: { get: () => store.fahuoUser, set: store.setFahuoUser, applyOnce: true },
  [freightParty.recipient]: { get: () => store.shouhuoUser, set: store.setShouhuoUser, applyOnce: true },
  [freightParty.driver]: { get: () => store.tuijianUser, set: store.setTuijianUser, applyOnce: true },
}

/**
 * Clears the contacts picked for address forms. Otherwise, a contact picked for an address that was never saved would
 * appear in the next address form.
 */
export function clearAddressContacts() {
  chosenContacts[freightParty.sender]!.set({})
  chosenContacts[freightParty.recipient]!.set({})
}

/**
 * Calls `applyValue` when the user returns to this page after choosing a value on another page:
 *
 *     useReturnedChoice(chosenContacts[freightParty.driver], ({ name, phone }) => …)
 */
export function useReturnedChoice<Value extends object>(
  choice: StoredChoice<Value> | undefined,
  applyValue: (value: Value) => void,
) {
  let appliedValue: Value | undefined

  // After a restart of the app, the store contains a copy of the chosen value. Compare the values as JSON to recognize
  // a choice that was applied before the restart.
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
