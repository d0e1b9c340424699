import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { isTopPage } from './page'
import { emitPageEvent, type Page } from './stack'

type ElementRef = Ref<HTMLElement | null>

/** Scrolls to the top of the page that contains the element. */
export function scrollPageToTop(element: Element | null | undefined, behavior?: ScrollBehavior) {
  element?.closest('.scroller')?.scrollTo({ top: 0, behavior })
}

/**
 * Sends the events 'scroll' and 'reachBottom' to a page. When another page opens above it, saves the scroll position
 * and pauses all videos and sounds.
 */
export function usePageScroll(page: Page, scroller: ElementRef, content: ElementRef) {
  /** The content's height when 'reachBottom' was last sent, or 0 if the user isn't near the end of the page. */
  let reportedHeight = 0
  const isScrolled = ref(false)

  /**
   * Sends 'reachBottom' when the user gets near the end of the page. Sends it again if the content's height changes
   * while the user is there, for example because more rows have loaded.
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
  // With 'sync', the scroll position is read before the page is hidden.
  watch(() => isTopPage(page), onTopChange, { flush: 'sync' })

  const getBlocks = () => [...content.value!.children] as HTMLElement[]
  /**
   * The content element is always at least as high as the screen, so measure the blocks in it to get the real height.
   */
  const getContentHeight = () => getBlocks().reduce((sum, block) => sum + block.offsetHeight, 0)

  // If the first rows don't fill the screen, the user can't scroll. So also check for the end when the content grows.
  const resizeObserver = new ResizeObserver(() => {
    checkEnd()
    // Keyboard users scroll by moving from button to button. If the page has no buttons, let the user focus the page
    // itself and scroll it with the arrow keys.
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
