import { activeOverlays } from '@/common/overlays'
import { $on } from '@/runtime/events'
import { createPageCheck } from '@/runtime/stack'

/*
 * Remembers the user's latest tap or key press. This tells lists whether the user has asked for new rows, for example
 * with a search, or whether the page has loaded them by itself.
 */

interface Input {
  time: number
  isStillOnPage: () => boolean
  /** Number of overlays that were open at the time of the tap or key press. */
  overlayCount: number
}

let latestInput: Input | undefined

function rememberLatestInput() {
  latestInput = {
    time: performance.now(),
    isStillOnPage: createPageCheck(),
    overlayCount: activeOverlays.size,
  }
}
for (const type of ['click', 'keydown', 'input']) addEventListener(type, rememberLatestInput, true)
// After an action, such as accepting an order, the page reloads its list. Forget the tap that started the action,
// because the list would otherwise mistake the reload for a search.
$on('submitted', () => (latestInput = undefined))

/** Returns false if a page or an overlay has opened since the user's latest tap or key press. */
export function isUserStillHere() {
  if (!latestInput) return false
  return latestInput.isStillOnPage() && activeOverlays.size <= latestInput.overlayCount
}

/** Returns whether the user has tapped something or pressed a key on the current page within the last second. */
export function hasRecentUserInput() {
  const isRecent = latestInput !== undefined && performance.now() - latestInput.time < 1000
  return isRecent && isUserStillHere()
}
