import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { isTopPage } from './page'
import { emitPageEvent, type Page } from './stack'

type ElementRef = Ref<HTMLElement | null>

/** Scrolls the page that contains an element to its top. */
export function scrollToTop(element: Element | null | undefined, behavior?: ScrollBehavior) {
  element?.closest('.scroller')?.scrollTo({ top: 0, behavior })
}

/**
 * Sends scroll events to a page, and tells it when the user gets near its end. While other pages cover the page, keeps
 * its scroll position and pauses its videos and sounds.
 */
export function usePageScroll(page: Page, scroller: ElementRef, content: ElementRef) {
  /** Content height when the 'reachBottom' event was last sent, or 0 while the end of the page is far away. */
  let reportedHeight = 0
  const isScrolled = ref(false)

  /**
   * Sends 'reachBottom' once when the end of the page comes near, and again whenever the content's height changes
   * there, for example because another list is shown.
   */
  function checkEnd() {
    const box = scroller.value
    if (!box || !page.ready || !isTopPage(page)) return
    const distanceToEnd = box.scrollHeight - box.scrollTop - box.clientHeight
    const isNearEnd = distanceToEnd <= page.settings.reachBottomDistance
    const height = isNearEnd ? getContentHeight() : 0
    if (isNearEnd && height !== reportedHeight) void emitPageEvent(page, 'reachBottom')
    reportedHeight = height
  }

  async function onTopChange(isOnTop: boolean) {
    const box = scroller.value
    if (!box) return
    if (!isOnTop) {
      page.scrollTop = box.scrollTop
      box.querySelectorAll<HTMLMediaElement>('video, audio').forEach((media) => media.pause())
      return
    }
    await nextTick()
    box.scrollTop = page.scrollTop
    checkEnd()
  }
  // 'sync' reads the scroll position before the next rendering hides the page.
  watch(() => isTopPage(page), onTopChange, { flush: 'sync' })

  /**
   * The content element is always at least as high as the screen, so only the blocks inside it show the real height.
   */
  const getBlocks = () => [...content.value!.children] as HTMLElement[]
  const getContentHeight = () => getBlocks().reduce((sum, block) => sum + block.offsetHeight, 0)

  // If the first rows don't fill the screen, there is nothing to scroll. So check for the end
  // whenever the content grows.
  const resizeObserver = new ResizeObserver(() => {
    checkEnd()
    // Keyboard users scroll by moving from button to button. A page without buttons needs the
    // focus itself to be scrolled.
    if (content.value?.querySelector('a, button, input')) scroller.value?.removeAttribute('tabindex')
    else scroller.value?.setAttribute('tabindex', '0')
  })
  const observeBlocks = () => getBlocks().forEach((block) => resizeObserver.observe(block))
  const blockObserver = new MutationObserver(observeBlocks)
  function markReady() {
    page.ready = true
    if (isTopPage(page)) void emitPageEvent(page, 'show')
    observeBlocks()
    blockObserver.observe(content.value!, { childList: true })
  }
  onBeforeUnmount(() => {
    resizeObserver.disconnect()
    blockObserver.disconnect()
  })

  function onScroll() {
    const box = scroller.value
    isScrolled.value = Boolean(box && box.scrollTop > 0)
    if (box) void emitPageEvent(page, 'scroll', box.scrollTop)
    checkEnd()
  }

  return { markReady, onScroll, isScrolled }
}
