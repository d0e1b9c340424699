import { ref, shallowReactive } from 'vue'

/**
 * Contains a function for each open overlay, such as a bottom sheet or a dialog, which closes that overlay. The newest
 * overlay is the last one. The phone's back button closes it first.
 */
export const activeOverlays = shallowReactive(new Set<() => void>())

/** Its signal is aborted when the user leaves the current page. */
let leaveController = new AbortController()
/** Number of times that the app has started to ignore taps. If these periods overlap, only the latest one counts. */
let tapBlockCount = 0
/** Time of the latest call of `blockTaps`, in milliseconds. */
let blockedSince = 0

/** Ignores taps for a number of milliseconds. Taps during this time can extend it. */
function blockTapsFor(milliseconds: number) {
  const frame = document.querySelector<HTMLElement>('#frame')
  if (!frame) return
  frame.style.pointerEvents = 'none'
  const blockId = ++tapBlockCount
  // Start the timer when the new content becomes visible, because a busy phone takes longer to render it.
  requestAnimationFrame(() =>
    setTimeout(() => {
      const isLatestBlock = blockId === tapBlockCount
      if (!isLatestBlock) return
      frame.style.pointerEvents = ''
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
 * Keeps ignoring taps for another half a second if the user taps again. Stops doing so after a second, so that an
 * impatient user isn't locked out.
 */
function extendTapBlock() {
  const isWithinFirstSecond = performance.now() <= blockedSince + 1000
  if (isWithinFirstSecond) blockTapsFor(500)
}

let otherSiteBlockCount = 0

/**
 * Ignores taps for a second, but still allows scrolling. Call this after another website has opened this app. A
 * malicious website could otherwise ask the user to double-tap, so that the second tap hits a button in this app.
 */
export function blockTapsAfterExternalLaunch() {
  const frame = document.querySelector('#frame')
  const blockId = ++otherSiteBlockCount
  // The stylesheet disables taps within elements of the class `brought`.
  frame?.classList.add('brought')
  requestAnimationFrame(() =>
    setTimeout(() => {
      const isLatestBlock = blockId === otherSiteBlockCount
      if (isLatestBlock) frame?.classList.remove('brought')
    }, 1000),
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

/** Aborts the signal that `getPageLeaveSignal` has returned, and creates a new signal for the next page. */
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
