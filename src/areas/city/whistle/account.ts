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
  // If the server confirms a new phone number late, the number is stored only after the user has returned to this page.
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
