import { ref, watch } from 'vue'
import { onReachBottom } from '@/runtime'

/** Number of rows to render at a time. Rendering thousands of rows at once would take seconds. */
export const renderBatchSize = 100

/**
 * Returns how many rows of a long list to render. The number grows whenever the user nears the end of the page:
 *
 *     const renderLimit = useRenderLimit(() => products.value.length)
 *     <ProductRow v-for="product in products.slice(0, renderLimit)" :key="product.id" … />
 *
 * If a page switches between several lists, `getListId` should return the id of the visible list. The limit is reset
 * when the id changes.
 */
export function useRenderLimit(getRowCount: () => number, getListId: () => unknown = () => undefined) {
  const renderLimit = ref(renderBatchSize)
  onReachBottom(() => {
    // Also raise the limit if exactly that many rows exist. `onReachBottom` isn't called again while the user stays at
    // the end of the page, so rows added by a reload would stay hidden.
    const isLimitReached = getRowCount() >= renderLimit.value
    if (isLimitReached) renderLimit.value += renderBatchSize
  })
  watch(getListId, () => (renderLimit.value = renderBatchSize))
  return renderLimit
}
