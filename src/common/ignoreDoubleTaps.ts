import { areTapsBlocked } from './overlays'

/** The latest tap that wasn't ignored. `quickElement` is the element of the class `quick` that contains its target. */
let countedTap = { x: 0, y: 0, time: -Infinity, quickElement: null as Element | null }
/** Time of the latest tap in a series of quick taps, including the ignored ones. */
let latestTapTime = -Infinity

type Tap = typeof countedTap

/** Returns whether the user has just tapped the same place, so that the new tap is the second half of a double tap. */
function isRepeatedTap({ x, y, time, quickElement }: Tap) {
  const isAtSamePlace = Math.hypot(x - countedTap.x, y - countedTap.y) < 30
  // A tap on a label clicks both the label and its field. The two clicks have the same time and belong to one tap.
  const isNewTap = time > countedTap.time
  const isSoonAfterPreviousTap = time < latestTapTime + 500
  // After a second, accept a tap even in a series of quick taps. Otherwise, an impatient user would be locked out.
  const isSoonAfterCountedTap = time < countedTap.time + 1000
  const isInSameQuickElement = quickElement !== null && quickElement === countedTap.quickElement
  return isAtSamePlace && isNewTap && isSoonAfterPreviousTap && isSoonAfterCountedTap && !isInSameQuickElement
}

function handleClick(event: MouseEvent) {
  // If the click comes from a screen reader or the Enter key, the event has no position, and its `detail` is 0.
  if (!event.detail) return
  const quickElement = (event.target as Element).closest('.quick')
  const tap = { x: event.clientX, y: event.clientY, time: event.timeStamp, quickElement }
  if (isRepeatedTap(tap)) {
    event.preventDefault()
    event.stopPropagation()
  } else {
    // A tap that the app has blocked doesn't start a double tap. The next tap may be the first one that works.
    if (areTapsBlocked()) return
    countedTap = tap
  }
  latestTapTime = tap.time
}

/**
 * Makes a double tap count as one tap, because the first tap may have moved another button under the user's finger.
 * Elements of the class `quick` accept all taps, for example the keys of a keypad.
 */
export const ignoreDoubleTaps = () => addEventListener('click', handleClick, true)
