import { onScopeDispose } from 'vue'

/** Functions that send a failed request again. There is one for each request whose data is still missing. */
const failedRequests = new Set<() => unknown>()

/**
 * Sends all failed requests of all open pages again. They usually fail together because the phone is offline, so a
 * single tap on "retry" should load everything that is missing.
 */
export function retryFailedRequests() {
  // Loop over a copy, because the functions add themselves to the set and remove themselves from it.
  for (const retry of [...failedRequests]) retry()
}

/**
 * Lets `retryFailedRequests` call `retry` while data is missing. Returns a function that sets whether the data is
 * missing. Stops when the calling component is unmounted.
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
