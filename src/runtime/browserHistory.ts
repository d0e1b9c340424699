/*
 * Saves the open pages in the browser's history, and navigates back and forward through it.
 */

/** An open page in the stack. */
export type Entry = readonly [id: string, url: string]

/** The data that the app stores in each entry of the browser's history. */
interface HistoryState {
  stack: Entry[]
  /** Position of the history entry among all entries of the app. The first entry has the index 0. */
  index: number
}

/** Returns the data of the current history entry. The data is empty if the user has just edited the URL. */
const getHistoryState = () => (history.state ?? {}) as Partial<HistoryState>

/** Returns the open pages from bottom to top, as stored in the browser's history. */
export const getPageStack = (): Entry[] => getHistoryState().stack ?? []

/** The `index` of the current history entry. */
let currentIndex = getHistoryState().index ?? 0

/** Saves the open pages in a new entry of the browser's history, or in the current entry with 'replaceState'. */
export function savePageStack(method: 'pushState' | 'replaceState', entries: Entry[]) {
  const [, topUrl] = entries.at(-1)!
  if (method === 'pushState') currentIndex++
  const state: HistoryState = { stack: entries, index: currentIndex }
  history[method](state, '', `#${topUrl}`)
}

/**
 * Restores the pages that were open when the phone closed the app. This function only writes them to the browser's
 * history. `startNavigation` then opens them, as after a reload.
 */
export function restorePageStack(entries: Entry[]) {
  // Create one history entry for each page, so that the user can go back from page to page.
  entries.forEach((_, index) => {
    savePageStack(index === 0 ? 'replaceState' : 'pushState', entries.slice(0, index + 1))
  })
}

/**
 * Length of the browser's history after the last navigation within the app. The history gets longer when the user opens
 * links in an embedded website.
 */
let historyLengthAfterNavigation = 0

export function rememberHistoryLength() {
  historyLengthAfterNavigation = history.length
}

/** Ends the wait in `moveInBrowserHistory`. Undefined if the app isn't moving in the browser's history. */
let finishHistoryMove: (() => void) | undefined

/**
 * Goes back or forward in the browser's history, and waits until the browser has updated `history.state`. The listener
 * in `onBrowserNavigation` ends the wait.
 */
export function moveInBrowserHistory(delta: number) {
  return new Promise<void>((resolve) => {
    // The browser sends a 'popstate' event after the move, but not if the history is too short. So stop waiting after
    // half a second.
    const timeout = setTimeout(() => finishHistoryMove?.(), 500)
    finishHistoryMove = () => {
      clearTimeout(timeout)
      finishHistoryMove = undefined
      resolve()
    }
    history.go(delta)
  })
}

/** Goes back by a number of pages. Also skips the history entries that an embedded website has added. */
export function moveBackInBrowserHistory(pageCount: number) {
  const websiteEntryCount = history.length - historyLengthAfterNavigation
  return moveInBrowserHistory(-(pageCount + websiteEntryCount))
}

/** Whether the browser is based on WebKit, like Safari and all browsers on iPhones. */
const isWebKit = navigator.vendor.startsWith('Apple')

/**
 * Returns to the adjacent page if WebKit has moved too far. The browser's back and forward buttons should move by one
 * page. But WebKit moves further if a page has opened more than ten seconds after the user's last tap, for example from a
 * notification.
 */
async function returnToSkippedPage(previousIndex: number) {
  const direction = Math.sign(currentIndex - previousIndex)
  const adjacentIndex = previousIndex + direction
  if (isWebKit && currentIndex !== adjacentIndex) await moveInBrowserHistory(adjacentIndex - currentIndex)
}

/**
 * Calls a function whenever the user goes back or forward with the browser's buttons, or edits the URL. Ignores
 * navigation by the app itself.
 */
export function onBrowserNavigation(listener: () => void) {
  addEventListener('popstate', async () => {
    const previousIndex = currentIndex
    // If the user has edited the URL, the browser has added an entry, which has no index yet.
    currentIndex = getHistoryState().index ?? previousIndex + 1
    // `finishHistoryMove` is only defined while the app itself is navigating through the history.
    if (finishHistoryMove) return finishHistoryMove()
    await returnToSkippedPage(previousIndex)
    listener()
  })
}
