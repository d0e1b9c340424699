import { ref, shallowReactive } from 'vue'

/**
 * Close functions of everything that is open above the current page, such as bottom sheets, pop-ups and dialogs, in the
 * order in which they opened. The phone's back button closes the newest one first.
 */
export const activeOverlays = shallowReactive(new Set<() => void>())

let leaveController = new AbortController()
/** Identifies the latest tap block, since only the latest one may end the blocking. */
let tapBlockCount = 0
let blockedSince = 0

function blockTapsFor(duration: number) {
  const frame = document.querySelector<HTMLElement>('#frame')
  if (!frame) return
  frame.style.pointerEvents = 'none'
  const blockId = ++tapBlockCount
  // Start counting when the new content becomes visible, because a busy phone takes longer to render it.
  requestAnimationFrame(() =>
    setTimeout(() => {
      if (blockId !== tapBlockCount) return
      frame.style.pointerEvents = ''
      removeEventListener('pointerdown', extendTapBlock)
    }, duration),
  )
  addEventListener('pointerdown', extendTapBlock)
}

/**
 * Ignores taps for a moment after an overlay or a page has opened. Otherwise, the second tap of a double tap would
 * close the overlay again or open something on the new page.
 */
export function blockTaps() {
  blockedSince = performance.now()
  blockTapsFor(300)
}

/**
 * Keeps ignoring taps while the user taps repeatedly. Stops after a second, so that an impatient user isn't locked out.
 */
function extendTapBlock() {
  const isSameBurst = performance.now() <= blockedSince + 1000
  if (isSameBurst) blockTapsFor(500)
}

let otherSiteBlockCount = 0

/**
 * Ignores taps for a second after another website has opened this app. A malicious website could otherwise make the
 * user double-tap a button there, so that the second tap hits a button here. Scrolling still works.
 */
export function blockTapsFromOtherSite() {
  const frame = document.querySelector('#frame')
  const blockId = ++otherSiteBlockCount
  // The stylesheet ignores taps within an element of this class.
  frame?.classList.add('brought')
  requestAnimationFrame(() =>
    setTimeout(() => {
      if (blockId === otherSiteBlockCount) frame?.classList.remove('brought')
    }, 1000),
  )
}

/**
 * Adds an overlay that has just opened to `activeOverlays`. Returns a function that removes it again. Call that
 * function as soon as the overlay has closed.
 */
export function registerOverlay(close: () => void) {
  // A new function for each overlay, because two overlays could share the same `close` function.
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

/** Returns a signal that is aborted when the user leaves the current page or opens another page above it. */
export const getPageLeaveSignal = () => leaveController.signal

/** Aborts the signal of the current page and creates a new one for the next page. */
export function signalPageLeave() {
  leaveController.abort()
  leaveController = new AbortController()
}

/** Number of open overlays that wait for the user's answer. */
export const pendingOverlays = ref(0)

/** Displays an overlay and passes the user's answer to `answer`. Returns a function that closes the overlay. */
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
