import { computed, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/**
 * The user must pull down the content by at least this many px to reload the page. While the page reloads, a spinner
 * fills a space of this height.
 */
const threshold = 60

/**
 * Reloads a page when the user pulls it down beyond its top. The returned `height` is the height of the space to show
 * above the content. Don't move the content with a CSS transform instead, because that would break its fixed and sticky
 * bars.
 */
export function usePullToRefresh(scroller: Ref<HTMLElement | null>, enabled: boolean, refresh: () => Promise<void>) {
  const height = ref(0)
  const isRefreshing = ref(false)
  const willRefresh = computed(() => height.value >= threshold)
  let startTouch: Touch | undefined

  /** Whether a touch on this element can pull down the page. Excludes pop-ups, and anything that is scrolled down. */
  function canPullFrom(element: Element | null): boolean {
    if (!element || element.scrollTop > 0 || element.matches('.van-popup, .van-overlay')) return false
    return element === scroller.value || canPullFrom(element.parentElement)
  }
  function onTouchStart({ target, touches }: TouchEvent) {
    startTouch = !isRefreshing.value && canPullFrom(target as Element) ? touches[0] : undefined
  }
  function onTouchMove(event: TouchEvent) {
    if (!startTouch) return
    const { clientX, clientY } = event.touches[0]!
    const distance = clientY - startTouch.clientY
    if (height.value === 0) {
      if (distance <= 0) return
      const sidewaysDistance = Math.abs(clientX - startTouch.clientX)
      if (distance <= sidewaysDistance) {
        // The user is swiping sideways, for example through a carousel.
        startTouch = undefined
        return
      }
    }
    if (event.cancelable) event.preventDefault()
    // The content follows the finger at half its speed.
    height.value = Math.min(threshold * 1.5, Math.max(0, distance / 2))
  }
  async function onTouchEnd() {
    if (!startTouch) return
    startTouch = undefined
    if (!willRefresh.value) {
      height.value = 0
      return
    }
    height.value = threshold
    isRefreshing.value = true
    try {
      await refresh()
    } finally {
      isRefreshing.value = false
      height.value = 0
    }
  }

  const controller = new AbortController()
  const { signal } = controller
  onMounted(() => {
    if (!enabled) return
    const box = scroller.value!
    box.addEventListener('touchstart', onTouchStart, { passive: true, signal })
    box.addEventListener('touchmove', onTouchMove, { passive: false, signal })
    box.addEventListener('touchend', onTouchEnd, { signal })
    box.addEventListener('touchcancel', onTouchEnd, { signal })
  })
  onBeforeUnmount(() => controller.abort())

  return { height, isRefreshing, willRefresh }
}
