// eslint-disable-next-line no-restricted-imports -- only extends Vant's pop-ups and renders none
import { Popup } from 'vant'
import { getCurrentInstance, inject, onUnmounted, watch, type App } from 'vue'
import { registerOverlay } from '@/common/overlays'
import { isTopPage, pageKey } from './page'

/**
 * Calls `close` instead of leaving the page when the user goes back while `isOpen` returns true. Use it for
 * overlays and for pages with several steps:
 *
 *     useBackHandler(() => step.value > 1, () => step.value--)
 */
export function useBackHandler(isOpen: () => boolean, close: () => void) {
  const page = inject(pageKey, undefined)
  let unregister: (() => void) | undefined
  // An overlay of a covered page is hidden together with its page, so the back button must not close it.
  watch(
    () => isOpen() && (!page || isTopPage(page)),
    (isVisible) => {
      unregister?.()
      unregister = isVisible ? registerOverlay(close) : undefined
    },
    { immediate: true },
  )
  onUnmounted(() => unregister?.())
}

/**
 * Lets the back button close Vant's pop-ups. All of its bottom sheets and pickers use the `Popup`
 * component as well. Toasts and dialogs are separate Vue apps and ignored here: toasts disappear by
 * themselves, and `showOverlay` handles dialogs.
 */
export function closePopupsOnBack(app: App) {
  const { setup } = Popup
  Popup.setup = (props, context) => {
    const { appContext, vnode } = getCurrentInstance()!
    // If the page doesn't let the user close the pop-up, the back button must not close it either.
    const canUserClose = Boolean(vnode.props?.['onUpdate:show'])
    if (appContext.app === app && canUserClose) {
      useBackHandler(
        () => props.show,
        () => context.emit('update:show', false),
      )
    }
    return setup?.(props, context)
  }
}
