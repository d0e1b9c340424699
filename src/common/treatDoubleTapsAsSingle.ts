import { isTextField } from './isTextField'
import { latestTapBlockEnd } from './overlays'

const toTap = ({ clientX, clientY, timeStamp, target }: MouseEvent) => ({
  x: clientX,
  y: clientY,
  time: timeStamp,
  target: target as Element | null,
  /** The tapped element, if it accepts quick taps. Text fields do, because a double tap selects a word there. */
  quickElement: isTextField(target as Element) ? target : (target as Element).closest('.quick'),
})
type Tap = ReturnType<typeof toTap>

/**
 * The first tap of the latest series of quick taps, even if `blockTaps` has blocked it. Otherwise, the second half of a
 * blocked double tap could hit something that has just moved.
 */
let firstTap: Tap = { x: 0, y: 0, time: -Infinity, target: null, quickElement: null }
/** Time of the latest tap, even if it was ignored. */
let latestTapTime = -Infinity

/** Returns whether a tap unintentionally repeats `firstTap`, for example as the second half of a double tap. */
function isRepeatedTap({ x, y, time, target, quickElement }: Tap) {
  // Tapping a label also clicks the label's field (in Firefox, a few milliseconds later). Accept this click, too, unless
  // the user has tapped the field itself. A second click is then a second tap.
  const isFieldOfTappedLabel = target !== firstTap.target && target === firstTap.target?.closest('label')?.control
  if (isFieldOfTappedLabel && time <= firstTap.time + 50) return false
  if (quickElement && quickElement === firstTap.quickElement) return false
  // Accept taps again after a second, so that users who keep tapping aren't locked out. By then, they have seen what is
  // under the finger. If a page has opened in the meantime, the second starts when `blockTaps` ends.
  if (time >= Math.max(firstTap.time, latestTapBlockEnd) + 1000) return false
  // If the first tap has opened something, a second tap within half a second can't be aimed at the new content. So
  // ignore the second tap even if the finger has moved further. Otherwise, it could type a digit on a new keypad.
  const hasContentChanged = latestTapBlockEnd > firstTap.time
  const maxDistance = hasContentChanged ? 60 : 30
  const isAtSamePlace = Math.hypot(x - firstTap.x, y - firstTap.y) < maxDistance
  return isAtSamePlace && time < latestTapTime + 500
}

function ignoreRepeatedClick(event: MouseEvent) {
  // If the click comes from a screen reader or the Enter key, the event has no position, and its `detail` is 0.
  if (!event.detail) return
  const tap = toTap(event)
  if (isRepeatedTap(tap)) {
    event.preventDefault()
    event.stopPropagation()
  } else firstTap = tap
  latestTapTime = tap.time
}

/** Prevents the second half of a double tap from moving the focus, which could open or close the phone's keyboard. */
function keepFocusOnRepeatedTap(event: MouseEvent) {
  const canKeyboardChange = isTextField(event.target as Element) || isTextField(document.activeElement)
  if (canKeyboardChange && isRepeatedTap(toTap(event))) event.preventDefault()
}

/**
 * Makes a double tap count as one tap, because the first tap may have moved another button under the user's finger.
 * Elements with the class `quick`, such as the keys of a keypad, accept all taps.
 */
export function treatDoubleTapsAsSingle() {
  addEventListener('mousedown', keepFocusOnRepeatedTap, true)
  addEventListener('click', ignoreRepeatedClick, true)
  // If only the second half of a double tap hits a map, the browser's `dblclick` event would still zoom the map.
  addEventListener('dblclick', ignoreRepeatedClick, true)
}
