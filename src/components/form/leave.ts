import { asking } from '@/common/layers'
import { stillHere } from '@/runtime'

let returning = false

/**
 * Listeners for a field that tell when the user has left it, and take him back there if the answer is true.
 *
 * Whoever is asked about one field, or taken back to it, leaves another one only because of that: nothing is told of
 * it, or two empty fields would ask in turn without end. Nor is a field left with its page, or while he looks
 * something up in another app.
 */
export function whenLeft(tell: () => unknown) {
  let here = stillHere()
  return {
    focus: () => void (here = stillHere()),
    async blur({ target }: FocusEvent) {
      const input = target as HTMLElement
      if (returning || asking.value || document.activeElement === input || !here()) return
      if ((await tell()) !== true) return
      returning = true
      input.focus()
      returning = false
    },
  }
}
