import { isTextField } from './isTextField'
import { latestTapBlockEnd } from './overlays'

const toTap = ({ clientX, clientY, timeStamp, target }: MouseEvent) => ({
  x: clientX,
  y: clientY,
  time: timeStamp,
  /** The tapped element, if it accepts quick taps. Text fields do, because a double tap selects a word there. */
  quickElement: isTextField(target as Element) ? target : (target as Element).closest('.quick'),
})
type Tap = ReturnType<typeof toTap>

/**
 * The latest tap that wasn't ignored as a repetition. Also remember a tap that the app has blocked because new data has
 * just moved the page's content. Otherwise, the second half of a double tap would hit the moved content.
 */
let acceptedTap: Tap = { x: 0, y: 0, time: -Infinity, quickElement: null }
/** Time of the latest tap, even if it was ignored. */
let latestTapTime = -Infinity

/** Returns whether a tap only repeats the accepted tap, such as the second half of a double tap. */
function isRepeatedTap({ x, y, time, quickElement }: Tap) {
  // Tapping a label also clicks the label's field, in Firefox a few milliseconds later. Accept this click, too. It can't
  // be a second tap, because nobody taps twice within 50 ms.
  if (time <= acceptedTap.time + 50) return false
  if (quickElement && quickElement === acceptedTap.quickElement) return false
  // Ignore a series of quick taps only until the user has had a second to see what is under the finger. Otherwise, users
  // who keep tapping would be locked out. If a page or a dialog opens, the second starts again.
  if (time >= Math.max(acceptedTap.time, latestTapBlockEnd) + 1000) return false
  const isAtSamePlace = Math.hypot(x - acceptedTap.x, y - acceptedTap.y) < 30
  return isAtSamePlace && time < latestTapTime + 500
}

function ignoreRepeatedClick(event: MouseEvent) {
  // If the click comes from a screen reader or the Enter key, the event has no position, and its `detail` is 0.
  if (!event.detail) return
  const tap = toTap(event)
  if (isRepeatedTap(tap)) {
    event.preventDefault()
    event.stopPropagation()
  } else acceptedTap = tap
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
}
