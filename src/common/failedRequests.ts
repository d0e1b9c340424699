import { onScopeDispose } from 'vue'

/** What got no answer, and is missing on its page. */
const failedRequests = new Set<() => unknown>()

/** Asks anew for everything that got no answer, on whatever page: what failed together comes back together. */
export const retryFailedRequests = () => void [...failedRequests].forEach((ask) => ask())

/** Gives back what notes whether that answer is missing. Once its page has gone, nobody misses it. */
export function registerRetry(ask: () => unknown) {
  let stands = true
  const note = (missing: boolean) => void (missing && stands ? failedRequests.add(ask) : failedRequests.delete(ask))
  onScopeDispose(() => {
    stands = false
    note(false)
  }, true)
  return note
}
