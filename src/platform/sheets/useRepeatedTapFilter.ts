import { onUnmounted } from 'vue'

/**
 * Ignores further taps by an impatient user who has already tapped a button. Use this for a button that moves away when
 * the keyboard closes. The further taps would otherwise hit what is now in its place, such as the button of a dialog.
 */
export function useRepeatedTapFilter(getButton: () => Element | undefined) {
  /** The latest tap on the button. */
  let buttonTap: MouseEvent | undefined
  /** Time of the latest tap on the button, or of the latest ignored tap after it. */
  let lastRepeatTime = 0

  function isRepeatedTap(tap: MouseEvent, firstTap: MouseEvent) {
    const isAtSamePlace = Math.hypot(tap.clientX - firstTap.clientX, tap.clientY - firstTap.clientY) < 40
    const isSoonAfterPreviousTap = tap.timeStamp < lastRepeatTime + 1200
    // After this time, the user has certainly seen what is under the finger now.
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
    lastRepeatTime = tap.timeStamp
  }
  addEventListener('click', ignoreRepeatedTap, true)
  onUnmounted(() => removeEventListener('click', ignoreRepeatedTap, true))
}
