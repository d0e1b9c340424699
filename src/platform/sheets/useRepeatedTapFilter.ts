import { onUnmounted } from 'vue'

/**
 * Ignores further taps by an impatient user who has already tapped a button. Use this for a button that moves away when
 * the keyboard closes. Otherwise, the further taps could hit the button of a dialog that has opened in the same place.
 */
export function useRepeatedTapFilter(getButton: () => Element | undefined) {
  /** The latest tap on the button. */
  let buttonTap: MouseEvent | undefined
  /** Time of the latest tap that either hit the button or was ignored. */
  let lastTapTime = 0

  function isRepeatedTap(tap: MouseEvent, firstTap: MouseEvent) {
    const isAtSamePlace = Math.hypot(tap.clientX - firstTap.clientX, tap.clientY - firstTap.clientY) < 40
    const isSoonAfterPreviousTap = tap.timeStamp < lastTapTime + 1200
    // After 2.5 seconds, the user must have seen what is now under their finger.
    const isSoonAfterFirstTap = tap.timeStamp < firstTap.timeStamp + 2500
    return isAtSamePlace && isSoonAfterPreviousTap && isSoonAfterFirstTap
  }

  function ignoreRepeatedTap(tap: MouseEvent) {
    // If the click comes from a screen reader or the Enter key, the event has no position, and its `detail` is 0.
    if (!tap.detail) return
    const isOnButton = getButton()?.contains(tap.target as Node)
    if (isOnButton) buttonTap = tap
    else if (buttonTap && isRepeatedTap(tap, buttonTap)) tap.stopPropagation()
    else return
    lastTapTime = tap.timeStamp
  }
  addEventListener('click', ignoreRepeatedTap, true)
  onUnmounted(() => removeEventListener('click', ignoreRepeatedTap, true))
}
