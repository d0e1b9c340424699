import { onScopeDispose } from 'vue'

/** What got no answer, and is missing on its page. */
const unanswered = new Set<() => unknown>()

/** Asks anew for everything that got no answer, on whatever page: what failed together comes back together. */
export const askAgain = () => void [...unanswered].forEach((ask) => ask())

/** Gives back what notes whether that answer is missing. Once its page has gone, nobody misses it. */
export function noteMissing(ask: () => unknown) {
  let stands = true
  const note = (missing: boolean) => void (missing && stands ? unanswered.add(ask) : unanswered.delete(ask))
  onScopeDispose(() => {
    stands = false
    note(false)
  }, true)
  return note
}
