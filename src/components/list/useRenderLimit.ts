import { ref, watch } from 'vue'
import { onReachBottom } from '@/runtime'

/** Thousands of rows would take seconds to draw. */
export const renderBatchSize = 100

/**
 * How many rows of a long list are drawn: a hundred, and more as one comes near their end. Where several lists take turns in
 * one place, `which` tells them apart: another one begins anew, but not the same one when it has been loaded again.
 *
 *     const most = useRenderLimit(() => shown.value.length, () => chosen.value?.id)
 *     <GoodsLine v-for="goods in shown.slice(0, most)" :key="goods.id" … />
 */
export function useRenderLimit(count: () => number, which: () => unknown = () => undefined) {
  const most = ref(renderBatchSize)
  // Also raise the limit if exactly that many rows exist. A reload may add one while the user stays at the end, and the page
  // doesn't report the same end twice.
  onReachBottom(() => void (most.value <= count() && (most.value += renderBatchSize)))
  watch(which, () => (most.value = renderBatchSize))
  return most
}
