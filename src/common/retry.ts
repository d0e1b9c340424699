import { defineAsyncComponent, onScopeDispose, type AsyncComponentLoader, type Component } from 'vue'

/**
 * How many ms to wait after so many failures in a row: 3 s, then twice as long each time, up to two minutes. It is by chance
 * half as long to half as long again, so that phones don't all come at the moment in which a server is back.
 */
export const getRetryDelay = (failures: number) => Math.min(3000 * 2 ** (failures - 1), 120_000) * (0.5 + Math.random())

/**
 * A part that weighs more than the page around it, in a file of its own. Without a network it goes on trying, as long as its
 * page is there:
 *
 *     const LineChart = useAsyncComponent(() => import('@/components/show/LineChart.vue'))
 */
export function useAsyncComponent<Part extends Component>(loader: AsyncComponentLoader<Part>) {
  let left = false
  onScopeDispose(() => (left = true))
  return defineAsyncComponent({
    loader,
    onError: (_error, retry, _fail, failures) => void setTimeout(() => left || retry(), getRetryDelay(failures)),
  })
}
