import { onUnmounted } from 'vue'
import { store } from '@/store'

/**
 * Keeps links from the chip reader app from interrupting a form. Such a link opens the menu of the scanned animal,
 * which would cover the form when the user comes back from reading an SMS code or taking a photo.
 *
 * Call `pause` before the user may leave the app, and `resume` after the form has been submitted. Closing the page also
 * resumes the links.
 */
export function useChipReaderLinks() {
  const resume = () => store.cardTimerStatus(true)
  onUnmounted(resume)
  return { pause: () => store.cardTimerStatus(false), resume }
}
export type ChipReaderLinks = ReturnType<typeof useChipReaderLinks>
