import { ref, shallowReactive } from 'vue'

/**
 * Functions that close the open overlays, such as dialogs and bottom sheets. The newest overlay comes last, and the
 * phone's back button closes the newest overlay first.
 */
export const activeOverlays = shallowReactive(new Set<() => void>())

/** Controller of the signal that is aborted when the user leaves the current page. */
let leaveController = new AbortController()

/** Number of `blockTaps` calls that are still in effect. */
let tapBlockCount = 0
/** Time at which the effect of the latest `blockTaps` call ends. The time may be in the past. */
export let latestTapBlockEnd = -Infinity

/**
 * Ignores taps for a moment, but still allows scrolling and typing on the app's keypads. Call this when an overlay or a
 * page opens, or when the page's content moves, because the user's next tap may still be aimed at the previous content.
 */
export function blockTaps(milliseconds = 300) {
  const frame = document.querySelector('#frame')
  // The stylesheet disables taps within elements of the class `taps-blocked`.
  frame?.classList.add('taps-blocked')
  tapBlockCount++
  latestTapBlockEnd = performance.now() + milliseconds
  // Start the timer when the new content becomes visible, because a busy phone takes longer to render it.
  requestAnimationFrame(() =>
    setTimeout(() => {
      latestTapBlockEnd = performance.now()
      tapBlockCount--
      if (!tapBlockCount) frame?.classList.remove('taps-blocked')
    }, milliseconds),
  )
}

/**
 * Lets the back button close an overlay that has just opened. Also ignores taps for a moment. Returns a function that
 * you have to call as soon as the overlay has closed.
 */
export function registerOverlay(close: () => void) {
  // Create a new function, because a set can't contain the same `close` function for two overlays.
  const closeOverlay = () => close()
  activeOverlays.add(closeOverlay)
  blockTaps()
  return () => void activeOverlays.delete(closeOverlay)
}

/** Closes the overlay that opened last. Returns false if no overlay is open. */
export function closeTopOverlay() {
  const closeOverlay = [...activeOverlays].at(-1)
  closeOverlay?.()
  return closeOverlay !== undefined
}

/** Returns an `AbortSignal` that is aborted when the user leaves the current page or opens another page above it. */
export const getPageLeaveSignal = () => leaveController.signal

/** Aborts the current page's signal (see `getPageLeaveSignal`), and creates a new one for the next page. */
export function signalPageLeave() {
  leaveController.abort()
  leaveController = new AbortController()
}

/** Number of open overlays that wait for the user's answer. */
export const pendingOverlays = ref(0)

/** Opens an overlay, which calls `answer` with the user's answer. Returns a function that closes the overlay. */
type OpenOverlay<Answer> = (answer: (value?: Answer) => void) => () => void

/**
 * Opens an overlay that asks the user something, and returns the answer. Returns undefined if the user closes the
 * overlay, presses the back button or leaves the page.
 */
export function showOverlay<Answer>(open: OpenOverlay<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    const unregister = registerOverlay(() => answer())
    getPageLeaveSignal().addEventListener('abort', () => answer())
    const close = open(answer)
    pendingOverlays.value++
    let isAnswered = false

    function answer(value?: Answer) {
      if (isAnswered) return
      isAnswered = true
      pendingOverlays.value--
      unregister()
      close()
      resolve(value)
    }
  })
}
