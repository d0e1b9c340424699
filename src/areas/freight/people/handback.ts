import { isSameNumber } from '@/common/numeric'
import type { FreightAddress, FreightContact } from '@/records/freight'
import { onShow } from '@/runtime'
import { persist } from '@/runtime/persist'
import { store } from '@/store'
import { party } from './people'

interface Place<Handed> {
  waiting: () => Handed
  put: (handed: Handed) => void
  /** It fills fields that can be typed into: what is typed after the choice mustn't be lost to it again. */
  once?: true
}

/** The addresses chosen for a freight order. */
export const addressPlaces: Record<number, Place<FreightAddress>> = {
  [party.sender]: { waiting: () => store.send_address, put: store.sendaddress },
  [party.consignee]: { waiting: () => store.get_user_address, put: store.getuseraddress },
}

/** An order that is being written has the chosen address already, and must not go out with what was wrong in it. */
export function correctChosen(type: number, now: readonly FreightAddress[]) {
  const place = addressPlaces[type]
  const id = place?.waiting().id
  const corrected = id && now.find((one) => isSameNumber(one.id, id))
  if (corrected) place!.put(corrected)
}

/** People chosen from the phone's address book: for an address of either party, or as driver. */
export const contactPlaces: Record<number, Place<Partial<FreightContact>>> = {
  [party.sender]: { waiting: () => store.fahuoUser, put: store.setFahuoUser, once: true },
  [party.consignee]: { waiting: () => store.shouhuoUser, put: store.setShouhuoUser, once: true },
  [party.driver]: { waiting: () => store.tuijianUser, put: store.setTuijianUser, once: true },
}

/** Whoever was chosen for an address that wasn't saved must not turn up in the next one. */
export function forgetContacts() {
  contactPlaces[party.sender]!.put({})
  contactPlaces[party.consignee]!.put({})
}

/**
 * Gets what the user has chosen on a page above this one, when he comes back.
 *
 *     useHandback(contactPlaces[party.driver], ({ name, phone }) => …)
 */
export function useHandback<Handed extends object>(place: Place<Handed> | undefined, take: (handed: Handed) => void) {
  let taken: Handed | undefined
  // The phone may close the app after the choice: what waits is another object then, or another choice.
  persist({
    get had() {
      return JSON.stringify(taken)
    },
    set had(kept) {
      const handed = place?.waiting()
      if (JSON.stringify(handed) === kept) taken = handed
    },
  })
  onShow(() => {
    const handed = place?.waiting()
    if (!handed || !Object.keys(handed).length || (place?.once && handed === taken)) return
    taken = handed
    take(handed)
  })
}
