import { ref } from 'vue'
import { isTextField } from '@/common/isTextField'
import { blockTaps } from '@/common/overlays'

/**
 * Whether buttons currently ignore taps. After an action, rows may have moved or a dialog may be closing, so a quick
 * second tap could hit the wrong button.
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
 * Call this after a tap has opened another step of a form. Ignores a quick second tap, because the submit button may
 * now be under the finger. Also scrolls to the heading or the first label of the new step, and focuses it, because a
 * screen reader would otherwise stay at the buttons below the fields.
 */
export function focusNewFormStep(step: Element | null | undefined) {
  startTapCooldown()
  // Moving the focus away from a text field would close the phone's keyboard.
  if (isTextField(document.activeElement)) return
  // The labels of form fields have the class `name`.
  const firstText = step?.querySelector<HTMLElement>('h1, h2, [aria-current=step], .name, p')
  if (!firstText) return
  firstText.tabIndex = -1
  firstText.focus({ preventScroll: true })
  // Scroll the text to the middle of the screen. At the bottom edge, the button bar would cover it.
  firstText.scrollIntoView({ block: 'center' })
}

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
 * Ignores taps after a row has been removed, because a second tap would hit the next row. Buttons ignore taps for a
 * whole second, so that even a slow second tap doesn't remove another row. The rest of the page ignores taps for a
 * shorter time.
 */
export function ignoreTapsAfterRemoval() {
  ignoreButtonTapsFor(1000)
  blockTaps()
}

/** Calls `remove` to remove a row from a list. Ignores a quick second tap, which would hit the next row. */
export function removeUnlessDoubleTap(remove: () => void) {
  if (shouldIgnoreTap()) return
  remove()
  ignoreTapsAfterRemoval()
}
