// eslint-disable-next-line no-restricted-imports -- draws nothing: all pop-ups of the kit are noted here
import { Popup } from 'vant'
import { getCurrentInstance, inject, onUnmounted, watch, type App } from 'vue'
import { registerOverlay } from '@/common/overlays'
import { isTop, pageKey } from './page'

/**
 * While `open` says so, something lies over the page, or one is on a later step of it: the back key closes that first.
 *
 *     useBackHandler(() => step.value > 1, () => step.value--)
 */
export function useBackHandler(open: () => boolean, close: () => void) {
  const page = inject(pageKey, undefined)
  let forget: (() => void) | undefined
  // It hides with its page and comes back with it.
  watch(
    () => open() && (!page || isTop(page)),
    (shows) => {
      forget?.()
      forget = shows ? registerOverlay(close) : undefined
    },
    { immediate: true },
  )
  onUnmounted(() => forget?.())
}

/**
 * Whatever of the kit lies over a page is drawn by its `van-popup`, sheets and pickers too. Its toasts and dialogs are small
 * apps of their own: `showOverlay` notes the questions, and toasts go by themselves.
 */
export function closePopupsOnBack(app: App) {
  const { setup } = Popup
  Popup.setup = (props, context) => {
    const { appContext, vnode } = getCurrentInstance()!
    // What its page doesn't let the user close isn't closed by the back key either.
    if (appContext.app === app && vnode.props?.['onUpdate:show']) {
      useBackHandler(
        () => props.show,
        () => context.emit('update:show', false),
      )
    }
    return setup?.(props, context)
  }
}
