import { onUnmounted, shallowRef, type CSSProperties } from 'vue'
import { isTextField } from '@/common/isTextField'
import { blockTaps } from '@/common/overlays'

/** Time of the last `blockTapsDuringLayoutChange` call, in milliseconds. */
let lastLayoutChange = 0

/**
 * Ignores taps until 0.7 seconds after the latest call. Call this whenever the layout changes, for example when the
 * keyboard closes, because a tap could hit something that has just moved under the finger. The returned promise
 * resolves earlier, 0.4 seconds after the latest call.
 */
export async function blockTapsDuringLayoutChange() {
  lastLayoutChange = performance.now()
  do {
    blockTaps()
    await new Promise((resolve) => setTimeout(resolve, 100))
    // Another call may have updated `lastLayoutChange` in the meantime.
  } while (performance.now() < lastLayoutChange + 400)
  blockTaps()
}

/**
 * Closes the phone's keyboard. Returns a promise that resolves when the keyboard has closed. Returns undefined if no
 * text field has the focus, because the keyboard is already closed in that case.
 */
export function closeKeyboard() {
  const field = document.activeElement
  if (!isTextField(field)) return undefined
  ;(field as HTMLElement).blur()
  return blockTapsDuringLayoutChange()
}

/**
 * If the keyboard is open, closes the keyboard and cancels the touch. Call this when a touch starts on an element that
 * reacts to touches, such as a map.
 */
export function interceptTouchIfKeyboardOpen(touch: TouchEvent) {
  const wasKeyboardOpen = closeKeyboard() !== undefined
  if (!wasKeyboardOpen) return
  touch.preventDefault()
  touch.stopPropagation()
}

/**
 * Returns the position of a bottom sheet that fills the space between the status bar and the keyboard. Without this,
 * the keyboard would cover the sheet in browsers that don't make the page smaller when the keyboard opens. These
 * browsers only shrink the visual viewport.
 */
export function useSheetAboveKeyboard() {
  const style = shallowRef<CSSProperties>()
  const viewport = visualViewport!
  let previousHeight = viewport.height

  function updateStyle() {
    const { height, pageTop, scale } = viewport
    // While the page is zoomed in, the visual viewport is only a part of it, so don't align the sheet with the
    // viewport.
    const isZoomed = scale > 1
    style.value = {
      top: `calc(${isZoomed ? 0 : pageTop}px + env(safe-area-inset-top, 0px) + 8px)`,
      bottom: isZoomed ? '0' : `calc(100% - ${pageTop + height}px)`,
      maxHeight: 'none',
    }
    // Android's back button closes the keyboard, but the text field keeps the focus. Remove the focus, so that the app
    // knows that the keyboard is closed.
    const hasKeyboardClosed = height > previousHeight + 100
    if (hasKeyboardClosed) void (closeKeyboard() ?? blockTapsDuringLayoutChange())
    previousHeight = height
  }
  updateStyle()
  for (const event of ['resize', 'scroll']) {
    viewport.addEventListener(event, updateStyle)
    onUnmounted(() => viewport.removeEventListener(event, updateStyle))
  }
  return style
}
