import { watch } from 'vue'
import { getPageStack } from './browserHistory'
import { stack } from './stack'

/**
 * Calls a function once the user has returned to a page or closed it, or immediately if the user is already there or
 * the page is already closed. `isBack` is true if the user is on the page.
 */
export function callWhenPageIsVisibleOrClosed(pageId: string | undefined, callback: (isBack: boolean) => void) {
  const isVisible = () => stack.top?.id === pageId
  const isClosed = () => !getPageStack().some(([id]) => id === pageId)
  const isVisibleOrClosed = () => !stack.pendingNavigations && (isVisible() || isClosed())
  if (isVisibleOrClosed()) return callback(isVisible())
  // Use `flush: 'sync'` to run the callback before the navigation ends. `openLoginAndWait` relies on this, because
  // `isReturningFromLogin` is only true until then.
  const stopWatching = watch(
    isVisibleOrClosed,
    () => {
      stopWatching()
      callback(isVisible())
    },
    { flush: 'sync' },
  )
}
