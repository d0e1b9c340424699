import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { isTop } from './page'
import { emitPageEvent, type Page } from './stack'

type Box = Ref<HTMLElement | null>

/** Back to the top of the page that an element stands on. */
export const scrollToTop = (from: Element | null | undefined, behavior?: ScrollBehavior) =>
  from?.closest('.scroller')?.scrollTo({ top: 0, behavior })

/** Keeps a page's place and silence while others cover it, and tells the page that it scrolled or is near its end. */
export function usePageScroll(page: Page, scroller: Box, content: Box) {
  /** Height of the content when its end was last told; 0 while the end is far. */
  let told = 0
  const scrolled = ref(false)

  /** Once for each approach, and again when the content has grown or shrunk, as when another list takes its place. */
  function checkEnd() {
    const box = scroller.value
    if (!box || !page.ready || !isTop(page)) return
    const near = box.scrollHeight - box.scrollTop - box.clientHeight <= page.settings.reachBottomDistance
    const height = near ? blocks().reduce((sum, block) => sum + block.offsetHeight, 0) : 0
    if (near && height !== told) void emitPageEvent(page, 'reachBottom')
    told = height
  }

  async function keepPlace(onTop: boolean) {
    const box = scroller.value
    if (!box) return
    if (!onTop) {
      page.scrollTop = box.scrollTop
      return box.querySelectorAll<HTMLMediaElement>('video, audio').forEach((media) => media.pause())
    }
    await nextTick()
    box.scrollTop = page.scrollTop
    checkEnd()
  }
  // At once: after the next drawing the page is hidden and has no place to read.
  watch(() => isTop(page), keepPlace, { flush: 'sync' })

  // The first rows may not fill the screen, and then no scrolling asks for more. The content itself
  // is never lower than the screen: only its blocks grow.
  const blocks = () => [...content.value!.children] as HTMLElement[]
  const resized = new ResizeObserver(() => {
    checkEnd()
    // Keys go from one button to the next, and scroll what has none.
    if (content.value?.querySelector('a, button, input')) scroller.value?.removeAttribute('tabindex')
    else scroller.value?.setAttribute('tabindex', '0')
  })
  const observe = () => blocks().forEach((block) => resized.observe(block))
  const changed = new MutationObserver(observe)
  function markReady() {
    page.ready = true
    if (isTop(page)) void emitPageEvent(page, 'show')
    observe()
    changed.observe(content.value!, { childList: true })
  }
  onBeforeUnmount(() => {
    resized.disconnect()
    changed.disconnect()
  })

  function onScroll() {
    scrolled.value = Boolean(scroller.value && scroller.value.scrollTop > 0)
    if (scroller.value) void emitPageEvent(page, 'scroll', scroller.value.scrollTop)
    checkEnd()
  }

  return { markReady, onScroll, scrolled }
}
