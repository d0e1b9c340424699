import { computed, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/** Finger travel in px from which letting go reloads, and the height that shows meanwhile. */
const threshold = 60

/**
 * Pulling a page down past its top. The space for the indicator opens above the content; nothing
 * is moved by a transform, which would carry off fixed and sticky bars.
 */
export function usePullToRefresh(scroller: Ref<HTMLElement | null>, enabled: boolean, refresh: () => Promise<void>) {
  const height = ref(0)
  const busy = ref(false)
  const ready = computed(() => height.value >= threshold)
  let from: Touch | undefined

  /** The finger may be on something that scrolls by itself, or that lies over the page. */
  function isFree(touched: Element | null): boolean {
    if (!touched || touched.scrollTop > 0 || touched.matches('.van-popup, .van-overlay')) return false
    return touched === scroller.value || isFree(touched.parentElement)
  }
  function start({ target, touches }: TouchEvent) {
    from = !busy.value && isFree(target as Element) ? touches[0] : undefined
  }
  function move(event: TouchEvent) {
    if (!from) return
    const { clientX, clientY } = event.touches[0]!
    const travel = clientY - from.clientY
    if (height.value === 0) {
      if (travel <= 0) return
      // A strip that is pushed sideways drifts a little.
      if (travel <= Math.abs(clientX - from.clientX)) return void (from = undefined)
    }
    if (event.cancelable) event.preventDefault()
    height.value = Math.min(threshold * 1.5, Math.max(0, travel / 2))
  }
  async function end() {
    if (!from) return
    from = undefined
    if (!ready.value) return void (height.value = 0)
    height.value = threshold
    busy.value = true
    try {
      await refresh()
    } finally {
      busy.value = false
      height.value = 0
    }
  }

  const ends = new AbortController()
  const { signal } = ends
  onMounted(() => {
    if (!enabled) return
    const box = scroller.value!
    box.addEventListener('touchstart', start, { passive: true, signal })
    box.addEventListener('touchmove', move, { passive: false, signal })
    box.addEventListener('touchend', end, { signal })
    box.addEventListener('touchcancel', end, { signal })
  })
  onBeforeUnmount(() => ends.abort())

  return { height, busy, ready }
}
