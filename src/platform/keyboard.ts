import { onUnmounted, shallowRef, type CSSProperties } from 'vue'
import { isTextField } from '@/common/isTextField'

/** Closes the phone's keyboard. Returns false if it can't be open, because no text field has the focus. */
export function closeKeyboard() {
  const field = document.activeElement
  if (!isTextField(field)) return false
  ;(field as HTMLElement).blur()
  return true
}

/**
 * Returns the position of a bottom sheet that fills the space between the status bar and the keyboard. Otherwise, the
 * keyboard would cover the sheet in browsers that don't make the page smaller when the keyboard opens. These browsers
 * only shrink the visual viewport.
 */
export function useSheetAboveKeyboard() {
  const style = shallowRef<CSSProperties>()
  const viewport = visualViewport!
  let previousHeight = viewport.height

  function updateStyle() {
    const { height, pageTop, scale } = viewport
    // If the user has zoomed in, the visual viewport is only a part of the visible page.
    const isZoomed = scale > 1
    style.value = {
      top: `calc(${isZoomed ? 0 : pageTop}px + env(safe-area-inset-top, 0px) + 8px)`,
      bottom: isZoomed ? '0' : `calc(100% - ${pageTop + height}px)`,
      maxHeight: 'none',
    }
    // Android's back button closes the keyboard, but the text field keeps the focus. Remove the focus, so that the app
    // knows that the keyboard is closed.
    const hasKeyboardClosed = height > previousHeight + 100
    if (hasKeyboardClosed) closeKeyboard()
    previousHeight = height
  }
  updateStyle()
  for (const event of ['resize', 'scroll']) {
    viewport.addEventListener(event, updateStyle)
    onUnmounted(() => viewport.removeEventListener(event, updateStyle))
  }
  return style
}
