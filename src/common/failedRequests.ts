import { onScopeDispose } from 'vue'

/** For each request without a response, a function that sends the request again. */
const failedRequests = new Set<() => unknown>()

/**
 * Repeats all requests whose data is still missing, on all open pages. Requests usually fail together because the phone
 * is offline, so one tap on "retry" restores everything.
 */
export function retryFailedRequests() {
  // Use a copy, because the functions change the original set.
  for (const retry of [...failedRequests]) retry()
}

/**
 * Includes a request in `retryFailedRequests` while its data is missing. Returns a function that sets whether the data
 * is missing. Once the calling component is unmounted, the request is never repeated.
 *
 *     const setMissing = trackMissingData(reload)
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
