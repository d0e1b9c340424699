import { ref, shallowReactive } from 'vue'

/**
 * Functions that close the open overlays, such as dialogs and bottom sheets. The newest overlay comes last, and the
 * phone's back button closes the newest overlay first.
 */
export const activeOverlays = shallowReactive(new Set<() => void>())

/** Controller of the signal that is aborted when the user leaves the current page. */
let leaveController = new AbortController()
/**
 * Counts the periods in which the app ignores taps. If two periods overlap, the app ignores taps until the end of the
 * period that started last.
 */
let tapBlockCount = 0
/** Time of the latest `blockTaps` call, in milliseconds. */
let blockedSince = 0

/** Ignores taps for a number of milliseconds. Further taps can extend this time. */
function blockTapsFor(milliseconds: number) {
  const frame = document.querySelector<HTMLElement>('#frame')
  if (!frame) return
  frame.style.pointerEvents = 'none'
  // Touches now reach the document behind the frame. Disable its gestures, so that a pinch on a map doesn't zoom the
  // whole app.
  document.documentElement.style.touchAction = 'none'
  const blockId = ++tapBlockCount
  // Start the timer when the new content becomes visible, because a busy phone takes longer to render it.
  requestAnimationFrame(() =>
    setTimeout(() => {
      const isLatestBlock = blockId === tapBlockCount
      if (!isLatestBlock) return
      frame.style.pointerEvents = ''
      document.documentElement.style.touchAction = ''
      removeEventListener('pointerdown', extendTapBlock)
    }, milliseconds),
  )
  addEventListener('pointerdown', extendTapBlock)
}

/**
 * Ignores taps for a moment. Call this when an overlay or a page opens. The second tap of a double tap would otherwise
 * close the overlay again, or open something on the new page.
 */
export function blockTaps() {
  blockedSince = performance.now()
  blockTapsFor(300)
}

/**
 * Ignores taps for another half a second after a tap, but only within the first second. Otherwise, an impatient user
 * could be locked out.
 */
function extendTapBlock() {
  const isWithinFirstSecond = performance.now() <= blockedSince + 1000
  if (isWithinFirstSecond) blockTapsFor(500)
}

/** Number of `blockTapsOutsideKeypads` calls that are still in effect. */
let partialBlockCount = 0

/** Ignores taps for a number of milliseconds, but still allows scrolling and typing on the app's keypads. */
function blockTapsOutsideKeypads(milliseconds: number) {
  const frame = document.querySelector('#frame')
  // The stylesheet disables taps within elements of the class `taps-blocked`.
  frame?.classList.add('taps-blocked')
  partialBlockCount++
  // Start the timer when the new content becomes visible.
  requestAnimationFrame(() =>
    setTimeout(() => {
      partialBlockCount--
      if (!partialBlockCount) frame?.classList.remove('taps-blocked')
    }, milliseconds),
  )
}

/**
 * Ignores taps for a moment. Call this when new data from the server may move the page's content, because a tap could
 * then hit the wrong button.
 */
export const blockTapsWhileContentMoves = () => blockTapsOutsideKeypads(300)

/**
 * Ignores taps for a second. Call this when the user comes from another website. A malicious website could otherwise ask
 * the user to double-tap, so that the second tap hits a button in this app.
 */
export const blockTapsAfterExternalLaunch = () => blockTapsOutsideKeypads(1000)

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
