import { shallowRef, watch } from 'vue'
import { storage } from '@/common/storage'
import { onRefetch, onShow } from '@/runtime'

export const whistleAccountStorageKey = 'whistleDate'

/**
 * Returns a ref with the whistle account that is signed in on this phone. Calls `onSignIn` when the user signs in while
 * the page is open:
 *
 *     const account = useWhistleAccount(() => appeals.restart())
 *     <WhistleGate v-model="account">…</WhistleGate>
 */
export function useWhistleAccount(onSignIn?: () => unknown) {
  const account = shallowRef(storage.get(whistleAccountStorageKey))
  const readAccount = () => (account.value = storage.get(whistleAccountStorageKey))
  onShow(readAccount)
  // The server may confirm a new phone number only after the user has returned to this page. Show the new number then.
  onRefetch(readAccount)
  if (onSignIn) {
    watch(
      () => account.value?.id,
      (id) => {
        if (id) onSignIn()
      },
    )
  }
  return account
}
