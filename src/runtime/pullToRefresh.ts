import { computed, onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/**
 * The page reloads if the space above the content is at least this high when the user lets go, in px.
 * The spinner then fills that space.
 */
const threshold = 60

/**
 * Reloads a page when the user pulls it down beyond its top. The gesture opens a space above the content. It doesn't
 * move the content with a CSS transform, because fixed and sticky bars would move along.
 */
export function usePullToRefresh(scroller: Ref<HTMLElement | null>, enabled: boolean, refresh: () => Promise<void>) {
  const height = ref(0)
  const isRefreshing = ref(false)
  const willRefresh = computed(() => height.value >= threshold)
  let startTouch: Touch | undefined

  /**
   * Whether a touch on this element can pull down the page. It can't in a pop-up or in a list that is scrolled down.
   */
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
