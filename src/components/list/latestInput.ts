import { activeOverlays } from '@/common/overlays'
import { $on } from '@/runtime/events'
import { createPageCheck } from '@/runtime/stack'

/*
 * Remembers the user's latest tap or key press. This tells lists whether the user has asked for new rows, for example
 * with a search, or whether the page has loaded them by itself.
 */

interface Input {
  time: number
  /** Whether the user has entered text. */
  isTyping: boolean
  isStillOnPage: () => boolean
  /** Number of overlays that were open at that time. */
  overlayCount: number
}

let latestInput: Input | undefined

function rememberInput({ type }: Event) {
  latestInput = {
    time: performance.now(),
    isTyping: type === 'input',
    isStillOnPage: createPageCheck(),
    overlayCount: activeOverlays.size,
  }
}
for (const type of ['click', 'keydown', 'input']) addEventListener(type, rememberInput, true)
// After an action, such as accepting an order, the page loads its list again. The user hasn't asked for this.
$on('submitted', () => (latestInput = undefined))

const getTimeSinceInput = () => (latestInput ? performance.now() - latestInput.time : Infinity)

/** Returns whether neither a page nor an overlay has opened since the user's latest tap or key press. */
export function isUserStillHere() {
  if (!latestInput) return false
  return latestInput.isStillOnPage() && activeOverlays.size <= latestInput.overlayCount
}

/** Returns whether a tap or a key press on the current page has just triggered the running code. */
export const isTriggeredByUser = () => getTimeSinceInput() < 1000 && isUserStillHere()

/** Returns whether the user is probably about to enter more text. */
export const isUserTyping = () => Boolean(latestInput?.isTyping) && getTimeSinceInput() < 2000
