import { onScopeDispose } from 'vue'

/**
 * Returns a function that runs an action once after several quick taps, `delay` ms after the last one. Ignores taps
 * while the action is running:
 *
 *     const claim = useDebouncedAction(() => withErrorToast(api.…))
 *
 * If the user leaves the page before the delay is over, the action is cancelled. With `flushOnLeave`, the action runs
 * immediately instead.
 */
export function useDebouncedAction(action: () => Promise<unknown>, delay = 500, { flushOnLeave = false } = {}) {
  let timer = 0
  let isRunning = false

  async function run() {
    timer = 0
    isRunning = true
    try {
      await action()
    } finally {
      isRunning = false
    }
  }

  onScopeDispose(() => {
    clearTimeout(timer)
    const isPending = timer !== 0
    if (flushOnLeave && isPending) void run()
  })

  return () => {
    clearTimeout(timer)
    if (!isRunning) timer = window.setTimeout(run, delay)
  }
}
