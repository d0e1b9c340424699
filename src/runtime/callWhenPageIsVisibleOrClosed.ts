import { watch } from 'vue'
import { getPageStack, stack } from './stack'

/**
 * Calls a function once the user has returned to a page or closed it, or immediately if the user is already there or
 * the page is already closed. `isBack` is true if the user is on the page.
 */
export function callWhenPageIsVisibleOrClosed(pageId: string | undefined, callback: (isBack: boolean) => void) {
  const isVisible = () => stack.top?.id === pageId
  const isClosed = () => !getPageStack().some(([id]) => id === pageId)
  const isVisibleOrClosed = () => !stack.pendingNavigations && (isVisible() || isClosed())
  if (isVisibleOrClosed()) return callback(isVisible())
  // Use `flush: 'sync'` to run the callback during the navigation. Right afterwards, `returnAfterLogin` resets
  // `isReturningFromLogin`, which the callback of `openLoginAndWait` reads.
  const stopWatching = watch(
    isVisibleOrClosed,
    () => {
      stopWatching()
      callback(isVisible())
    },
    { flush: 'sync' },
  )
}
