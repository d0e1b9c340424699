import { ref } from 'vue'

/**
 * Whether buttons currently ignore taps. After an action, a dialog may be closing or rows may have moved, so that a
 * second quick tap would hit the wrong button.
 */
export const isCoolingDown = ref(false)
let timer = 0
let cooldownEnd = 0

/** Starts a cooldown. A cooldown that is already running can only become longer. */
function startCooldown(duration: number) {
  isCoolingDown.value = true
  cooldownEnd = Math.max(cooldownEnd, performance.now() + duration)
  clearTimeout(timer)
  timer = window.setTimeout(() => {
    isCoolingDown.value = false
    cooldownEnd = 0
  }, cooldownEnd - performance.now())
}

export const startTapCooldown = () => startCooldown(500)

/** After a removal, the next row is under the user's finger. The cooldown is longer to also catch a slow second tap. */
export const startRemovalCooldown = () => startCooldown(1000)

/** Removes a row of a list. Ignores the second of two quick taps, which would remove the row that has moved up. */
export function removeWithCooldown(remove: () => void) {
  if (isCoolingDown.value) return startTapCooldown()
  remove()
  startRemovalCooldown()
}
