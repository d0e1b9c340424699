import { defineAsyncComponent, onScopeDispose, type AsyncComponentLoader, type Component } from 'vue'

/**
 * Returns the waiting time in milliseconds before the next attempt. The time starts at 3 seconds and doubles with each
 * failure, up to 2 minutes. It varies at random, so that not all phones send their requests at the same moment when the
 * server is available again.
 */
export function getRetryDelay(failureCount: number) {
  const delay = Math.min(3000 * 2 ** (failureCount - 1), 120_000)
  const randomFactor = 0.5 + Math.random()
  return delay * randomFactor
}

/**
 * Creates a component whose code is loaded when a page needs it. Use this for large components that only a few pages
 * contain. If loading fails, it is repeated until it succeeds or the user leaves the page.
 *
 *     const LineChart = useAsyncComponent(() => import('@/components/show/LineChart.vue'))
 */
export function useAsyncComponent<AsyncComponent extends Component>(loader: AsyncComponentLoader<AsyncComponent>) {
  let isDisposed = false
  onScopeDispose(() => (isDisposed = true))

  return defineAsyncComponent({
    loader,
    onError(_error, retry, _fail, failureCount) {
      setTimeout(() => {
        if (!isDisposed) retry()
      }, getRetryDelay(failureCount))
    },
  })
}
