import { computed, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/** Finger travel in px from which letting go reloads, and the height that shows meanwhile. */
const threshold = 60

/**
 * Pulling a page down past its top. The space for the indicator opens above the content; nothing
 * is moved by a transform, which would carry off fixed and sticky bars.
 */
export function usePullDown(scroller: Ref<HTMLElement | null>, enabled: boolean, refresh: () => Promise<void>) {
  const height = ref(0)
  const busy = ref(false)
  const ready = computed(() => height.value >= threshold)
  let from: number | undefined

  function start(event: TouchEvent) {
    from = !busy.value && scroller.value!.scrollTop <= 0 ? event.touches[0]!.clientY : undefined
  }
  function move(event: TouchEvent) {
    if (from === undefined) return
    const travel = event.touches[0]!.clientY - from
    if (travel <= 0 && height.value === 0) return
    if (event.cancelable) event.preventDefault()
    height.value = Math.min(threshold * 1.5, Math.max(0, travel / 2))
  }
  async function end() {
    if (from === undefined) return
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
