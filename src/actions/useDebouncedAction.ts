import { onScopeDispose } from 'vue'

/**
 * A burst of taps does the deed once, half a second or `wait` ms after the last one, and not again while it is under way:
 *
 *     const take = useDebouncedAction(() => ask(api.…))
 *
 * Whoever leaves the page before that has changed his mind, unless it is done `anyway`.
 */
export function useDebouncedAction(deed: () => Promise<unknown>, wait = 500, { flushOnLeave = false } = {}) {
  let timer = 0
  let busy = false
  onScopeDispose(() => {
    clearTimeout(timer)
    if (flushOnLeave && timer) void act()
  })

  async function act() {
    timer = 0
    busy = true
    try {
      await deed()
    } finally {
      busy = false
    }
  }
  return () => {
    clearTimeout(timer)
    if (!busy) timer = window.setTimeout(act, wait)
  }
}
