import { ref } from 'vue'
import { blockTaps } from '@/common/overlays'

/**
 * Whether buttons currently ignore taps. After an action, rows may have moved or a dialog may be closing, so the next
 * tap could hit the wrong button.
 */
export const isCoolingDown = ref(false)
let timer = 0
let cooldownEnd = 0

/** Makes buttons ignore taps for the given time. Never shortens a cooldown that is already running. */
function ignoreButtonTapsFor(durationInMs: number) {
  isCoolingDown.value = true
  cooldownEnd = Math.max(cooldownEnd, performance.now() + durationInMs)
  clearTimeout(timer)
  timer = window.setTimeout(() => {
    isCoolingDown.value = false
    cooldownEnd = 0
  }, cooldownEnd - performance.now())
}

/** Makes buttons ignore taps for half a second. */
export const startTapCooldown = () => ignoreButtonTapsFor(500)

/**
 * Returns whether a cooldown is running. If so, the caller must ignore the tap: `if (shouldIgnoreTap()) return`. Each
 * ignored tap extends the cooldown, so that a whole series of quick taps is ignored.
 */
export function shouldIgnoreTap() {
  if (!isCoolingDown.value) return false
  startTapCooldown()
  return true
}

/**
 * Ignores taps after a row has been removed, because another tap by an impatient user would hit the next row. The
 * whole page ignores taps for half a second, and buttons that call `shouldIgnoreTap` for a second.
 */
export function ignoreTapsAfterRemoval() {
  ignoreButtonTapsFor(1000)
  blockTaps(500)
}
