import { ref, shallowReactive } from 'vue'

/**
 * What lies open over the page on top: sheets, pop-ups, questions. The phone's back key closes the last one
 * first, and a question ends with the page that asked it.
 */
export const activeOverlays = shallowReactive(new Set<() => void>())
let leaveController = new AbortController()
/** How often taps have been held; the last time counts. */
let tapBlockCount = 0
let blockedSince = 0

/**
 * Nothing takes a tap for a moment once something has opened, or another page has come up: the second of two quick ones
 * would close it again, or go one page too far. More taps of the same burst make it longer, also slow ones, but nobody
 * who is just impatient taps in vain for more than a second or so.
 */
export function blockTaps(burst?: Event) {
  const frame = document.querySelector<HTMLElement>('#frame')
  if (!frame) return
  const now = performance.now()
  if (!burst) blockedSince = now
  else if (now > blockedSince + 1000) return
  const { style } = frame
  style.pointerEvents = 'none'
  const mine = ++tapBlockCount
  const moment = burst ? 500 : 300
  // It begins with what one sees: a busy phone takes longer to draw that.
  requestAnimationFrame(() =>
    setTimeout(() => {
      if (mine !== tapBlockCount) return
      style.pointerEvents = ''
      removeEventListener('pointerdown', blockTaps)
    }, moment),
  )
  addEventListener('pointerdown', blockTaps)
}

let otherSiteBlockCount = 0
/**
 * What a stranger's page has led to takes no tap for a second, since the second of two that were meant for that page would
 * fall here. Nothing makes it shorter. One can scroll and pull meanwhile.
 */
export function blockTapsFromOtherSite() {
  const frame = document.querySelector('#frame')
  const mine = ++otherSiteBlockCount
  frame?.classList.add('brought')
  requestAnimationFrame(() =>
    setTimeout(() => mine === otherSiteBlockCount && frame?.classList.remove('brought'), 1000),
  )
}

/** Notes what has opened, with what closes it, until the returned function is called. */
export function registerOverlay(close: () => void) {
  const layer = () => close()
  activeOverlays.add(layer)
  blockTaps()
  return () => void activeOverlays.delete(layer)
}

/** Closes what opened last; false when nothing is open. */
export function closeTopOverlay() {
  const last = [...activeOverlays].at(-1)
  last?.()
  return last !== undefined
}

/** Ends when the page on top is left or covered. */
export const getPageLeaveSignal = () => leaveController.signal

export function signalPageLeave() {
  leaveController.abort()
  leaveController = new AbortController()
}

/** How many questions wait for the user. */
export const pendingOverlays = ref(0)

/**
 * Asks the user something above the page. `draw` shows it, and gives back what takes it away. Whoever closes it,
 * uses the back key or leaves the page answers nothing.
 */
export function showOverlay<Answer>(
  draw: (answer: (what?: Answer) => void) => () => void,
): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    const forget = registerOverlay(() => answer())
    getPageLeaveSignal().addEventListener('abort', () => answer())
    const remove = draw(answer)
    pendingOverlays.value++
    let open = true

    function answer(what?: Answer) {
      if (!open) return
      open = false
      pendingOverlays.value--
      forget()
      remove()
      resolve(what)
    }
  })
}
