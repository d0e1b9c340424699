import { onUnmounted } from 'vue'
import { store } from '@/store'

/**
 * The chip reader opens this app with the number of an animal, and that opens the animal's menu. While somebody looks up
 * a code in his messages or takes a photo for a form, the link is to wait: `hold` before he does, `free` once the form is
 * done. Leaving the page frees it, too.
 */
export function useChipLink() {
  const free = () => store.cardTimerStatus(true)
  onUnmounted(free)
  return { hold: () => store.cardTimerStatus(false), free }
}
export type ChipLink = ReturnType<typeof useChipLink>
