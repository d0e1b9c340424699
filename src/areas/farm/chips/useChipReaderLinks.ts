import { onUnmounted, watch, type Ref } from 'vue'
import { store } from '@/store'

/**
 * Lets a form temporarily block links from the chip reader app. Such a link opens the menu of the scanned animal, which
 * would cover the form when the user comes back from reading an SMS or taking a photo.
 *
 * Call `pause` before the user may leave the app, and `resume` after the form has been submitted. The links also resume
 * when the page closes.
 *
 * If the form is in a bottom sheet, pass `isSheetOpen`. The links then also resume when the sheet closes, because users
 * who cancel a sale may want to read the next chip.
 */
export function useChipReaderLinks(isSheetOpen?: Ref<boolean>) {
  // Despite its name, `cardTimerStatus` turns deep links on or off.
  const pause = () => store.cardTimerStatus(false)
  const resume = () => store.cardTimerStatus(true)
  onUnmounted(resume)
  if (isSheetOpen) {
    watch(isSheetOpen, (isOpen) => {
      if (!isOpen) resume()
    })
  }
  return { pause, resume }
}
export type ChipReaderLinks = ReturnType<typeof useChipReaderLinks>
