import { ref, watch } from 'vue'
import { onReachBottom } from '@/runtime'

/** Thousands of rows would take seconds to draw. */
export const atOnce = 100

/**
 * How many rows of a long list are drawn: a hundred, and more as one comes near their end. Where several lists take turns in
 * one place, `which` tells them apart: another one begins anew, but not the same one when it has been loaded again.
 *
 *     const most = useDrawn(() => shown.value.length, () => chosen.value?.id)
 *     <GoodsLine v-for="goods in shown.slice(0, most)" :key="goods.id" … />
 */
export function useDrawn(count: () => number, which: () => unknown = () => undefined) {
  const most = ref(atOnce)
  onReachBottom(() => void (most.value < count() && (most.value += atOnce)))
  watch(which, () => (most.value = atOnce))
  return most
}
