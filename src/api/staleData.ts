import { onScopeDispose } from 'vue'

/*
 * Large servers answer from copies of their database. For a second or two after a change, such a copy may still contain
 * the old data, so the app loads data from this time once more.
 */

/** How long the server may return stale data after a change, in ms. */
const stalePeriod = 3000

let runningChanges = 0
let lastChangeTime = -Infinity

/**
 * Marks the start of a request that may change data on the server. Returns a function to call when the request has
 * ended, with or without a response.
 */
export function startChange() {
  runningChanges++
  return function endChange() {
    runningChanges--
    lastChangeTime = performance.now()
  }
}

/**
 * Whether the reply to a request may not contain the latest change yet. Call this when the reply arrives, and pass the
 * time at which the request was sent, as returned by `performance.now()`.
 */
export const mayBeStale = (requestTime: number) => runningChanges > 0 || requestTime < lastChangeTime + stalePeriod

/** Waits until the server's replies contain all changes. */
export async function waitForCurrentData() {
  while (mayBeStale(performance.now())) {
    const remainingTime = lastChangeTime + stalePeriod - performance.now()
    // If a change is still running, its end isn't known yet, so check again soon.
    await new Promise((resolve) => setTimeout(resolve, Math.max(remainingTime, 100)))
  }
}

/**
 * Returns a function to call after each load. If the loaded data may be stale, this function calls `refresh` as soon as
 * the server's replies contain all changes.
 */
export function createStaleDataRefresh(refresh: () => unknown) {
  let isWaiting = false
  let isDisposed = false
  onScopeDispose(() => (isDisposed = true), true)

  return async function refreshIfStale(requestTime: number) {
    if (isWaiting || !mayBeStale(requestTime)) return
    isWaiting = true
    await waitForCurrentData()
    isWaiting = false
    if (!isDisposed) await refresh()
  }
}
