import { onScopeDispose } from 'vue'

/** Functions that resend failed requests: one function for each request whose data is still missing. */
const failedRequests = new Set<() => unknown>()

/**
 * Resends the failed requests of all open pages. Requests usually fail together because the phone is offline, so a
 * single tap on "retry" should load everything that is missing.
 */
export function retryFailedRequests() {
  // Loop over a copy, because calling these functions changes the set.
  for (const retry of [...failedRequests]) retry()
}

/**
 * Returns a function that sets whether some data is missing. While the data is missing, `retryFailedRequests` calls
 * `retry`, unless the calling component has been unmounted.
 *
 *     const setDataMissing = trackMissingData(reload)
 */
export function trackMissingData(retry: () => unknown) {
  let isDisposed = false

  function setMissing(isMissing: boolean) {
    if (isMissing && !isDisposed) failedRequests.add(retry)
    else failedRequests.delete(retry)
  }

  onScopeDispose(() => {
    isDisposed = true
    setMissing(false)
  }, true)
  return setMissing
}
