import { isTextField } from './isTextField'
import { latestTapBlockEnd } from './overlays'

const toTap = ({ clientX, clientY, timeStamp, target }: MouseEvent) => ({
  x: clientX,
  y: clientY,
  time: timeStamp,
  /** The element that accepts quick taps. In a text field, a double tap selects a word. */
  quickElement: isTextField(target as Element) ? target : (target as Element).closest('.quick'),
})
type Tap = ReturnType<typeof toTap>

/** The latest tap that wasn't ignored. */
let countedTap: Tap = { x: 0, y: 0, time: -Infinity, quickElement: null }
/** Time of the latest tap, even if it was ignored. */
let latestTapTime = -Infinity

/** Returns whether the user has just tapped the same place, so that the new tap is the second half of a double tap. */
function isRepeatedTap({ x, y, time, quickElement }: Tap) {
  const isAtSamePlace = Math.hypot(x - countedTap.x, y - countedTap.y) < 30
  // A tap on a label also clicks the label's field, in Firefox a moment later. Nobody taps twice within 50 ms.
  const isNewTap = time > countedTap.time + 50
  const isSoonAfterPreviousTap = time < latestTapTime + 500
  // The user needs a second to see what is under the finger, also after a page or a dialog has opened. Then accept a tap
  // even in a series of quick taps. Otherwise, an impatient user would be locked out.
  const hasHadTimeToLook = time >= Math.max(countedTap.time, latestTapBlockEnd) + 1000
  const isInSameQuickElement = quickElement !== null && quickElement === countedTap.quickElement
  return isAtSamePlace && isNewTap && isSoonAfterPreviousTap && !hasHadTimeToLook && !isInSameQuickElement
}

function ignoreRepeatedClick(event: MouseEvent) {
  // If the click comes from a screen reader or the Enter key, the event has no position, and its `detail` is 0.
  if (!event.detail) return
  const tap = toTap(event)
  if (isRepeatedTap(tap)) {
    event.preventDefault()
    event.stopPropagation()
  } else {
    // While new data moves the page's content, the app blocks taps. The next tap is then the first one that works.
    if (document.querySelector('.taps-blocked')) return
    countedTap = tap
  }
  latestTapTime = tap.time
}

/** Keeps the focus where it is. Otherwise, the second half of a double tap could open or close the phone's keyboard. */
function keepFocusIfRepeated(event: MouseEvent) {
  const canKeyboardChange = isTextField(event.target as Element) || isTextField(document.activeElement)
  if (canKeyboardChange && isRepeatedTap(toTap(event))) event.preventDefault()
}

/**
 * Makes a double tap count as one tap, because the first tap may have moved another button under the user's finger.
 * Elements of the class `quick` accept all taps, for example the keys of a keypad.
 */
export function ignoreDoubleTaps() {
  addEventListener('mousedown', keepFocusIfRepeated, true)
  addEventListener('click', ignoreRepeatedClick, true)
}
