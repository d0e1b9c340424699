import { pendingOverlays } from '@/common/overlays'
import { createPageCheck } from '@/runtime'

let returning = false

/**
 * Listeners for a field that tell when the user has left it, and take him back there if the answer is true.
 *
 * Whoever is asked about one field, or taken back to it, leaves another one only because of that: nothing is told of
 * it, or two empty fields would ask in turn without end. Nor is a field left with its page, or while he looks
 * something up in another app.
 */
export function createBlurListeners(tell: () => unknown) {
  let isStillHere = createPageCheck()
  return {
    focus: () => void (isStillHere = createPageCheck()),
    async blur({ target }: FocusEvent) {
      const input = target as HTMLElement
      if (returning || pendingOverlays.value || document.activeElement === input || !isStillHere()) return
      if ((await tell()) !== true) return
      returning = true
      input.focus()
      returning = false
    },
  }
}
