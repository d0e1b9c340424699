import { pendingOverlays } from '@/common/overlays'
import { createPageCheck } from '@/runtime'

let isRefocusing = false

/**
 * Creates listeners that call `onLeave` when the user leaves a field. If `onLeave` resolves to true, the field gets the
 * focus back.
 *
 * `onLeave` isn't called if the field loses the focus because of a dialog, because the user switches to another page or app,
 * or because another field gets its focus back. Otherwise, two empty fields would take the focus from each other forever.
 */
export function createBlurListeners(onLeave: () => unknown) {
  let isStillHere = createPageCheck()

  function hasUserLeftField(input: HTMLElement) {
    if (isRefocusing || pendingOverlays.value) return false
    // While the user is in another app, the field remains the active element.
    return document.activeElement !== input && isStillHere()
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
