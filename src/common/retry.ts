import { defineAsyncComponent, onScopeDispose, type AsyncComponentLoader, type Component } from 'vue'

/**
 * Returns how many milliseconds to wait before the next attempt. The delay starts at about 3 seconds and doubles with
 * each failure, up to about 2 minutes. A random factor prevents all phones from sending their requests at the same
 * moment after a server failure.
 */
export function getRetryDelay(failureCount: number) {
  const delay = Math.min(3000 * 2 ** (failureCount - 1), 120_000)
  const randomFactor = 0.5 + Math.random()
  return delay * randomFactor
}

/**
 * Creates a component whose code only loads when a page shows the component. Use this for large components that few
 * pages need. If the code doesn't load, the component keeps trying until the user leaves the page.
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
