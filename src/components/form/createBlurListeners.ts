import { pendingOverlays } from '@/common/overlays'
import { createPageCheck } from '@/runtime'

let isRefocusing = false

/**
 * Creates `focus` and `blur` listeners for a field. They call `onLeave` when the user leaves the field. If `onLeave`
 * resolves to true, the field gets the focus back.
 */
export function createBlurListeners(onLeave: () => unknown) {
  let isStillHere = createPageCheck()

  function hasUserLeftField(input: HTMLElement) {
    // Another field is taking its focus back. Without this check, two invalid fields would fight for the focus forever.
    if (isRefocusing) return false
    // The field has lost the focus to a dialog.
    if (pendingOverlays.value) return false
    // If the user only switches to another app, the field remains the active element.
    if (document.activeElement === input) return false
    return isStillHere()
  }

  return {
    focus() {
      isStillHere = createPageCheck()
    },
    async blur({ target }: FocusEvent) {
      const input = target as HTMLElement
      if (!hasUserLeftField(input)) return
      if ((await onLeave()) !== true) return
      isRefocusing = true
      input.focus()
      isRefocusing = false
    },
  }
}
