import { shallowRef, watch } from 'vue'
import { storage } from '@/common/storage'
import { onRefetch, onShow } from '@/runtime'

/**
 * The whistle account of this phone, for `WhistleGate`; what is loaded for it loads anew when another one signs in:
 *
 *     const account = useWhistleAccount(() => list.restart())
 */
export function useWhistleAccount(load?: () => unknown) {
  const account = shallowRef(storage.get('whistleDate'))
  const read = () => (account.value = storage.get('whistleDate'))
  onShow(read)
  // Its new number may come after one has gone back.
  onRefetch(read)
  if (load)
    watch(
      () => account.value?.id,
      (id) => id && load(),
    )
  return account
}
