import { pendingOverlays } from '@/common/overlays'
import { createPageCheck } from '@/runtime'

let isRefocusing = false

/** Creates listeners that call `onLeave` when the user leaves a field, and refocus the field if it resolves to true. */
export function createBlurListeners(onLeave: () => unknown) {
  let isStillHere = createPageCheck()

  function hasUserLeftField(input: HTMLElement) {
    // Another field is getting its focus back. Without this check, two empty fields would fight for the focus forever.
    if (isRefocusing) return false
    // A dialog has opened.
    if (pendingOverlays.value) return false
    // The user has switched to another app, where the field remains the active element.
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
