// eslint-disable-next-line no-restricted-imports -- only extends Vant's pop-ups and renders none
import { Popup } from 'vant'
import { getCurrentInstance, inject, onUnmounted, watch, type App } from 'vue'
import { registerOverlay } from '@/common/overlays'
import { isTopPage, pageKey } from './page'

/**
 * Handles the back button. While `isOpen` returns true, going back calls `close` instead of leaving the page. Use this
 * for overlays and for pages with several steps:
 *
 *     useBackHandler(() => step.value > 1, () => step.value--)
 */
export function useBackHandler(isOpen: () => boolean, close: () => void) {
  const page = inject(pageKey, undefined)
  let unregister: (() => void) | undefined
  // The overlays of a covered page are hidden, so the back button must not close them.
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
 * Lets the back button close Vant's pop-ups, bottom sheets and pickers. To do this, extends the `Popup` component that
 * all of them use.
 *
 * Ignores toasts and dialogs, which Vant renders in separate Vue apps. Toasts disappear by themselves, and
 * `showOverlay` handles dialogs.
 */
export function closePopupsOnBack(app: App) {
  const { setup } = Popup
  Popup.setup = (props, context) => {
    const { appContext, vnode } = getCurrentInstance()!
    // If the page doesn't listen to 'update:show', the user can't close the pop-up.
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
