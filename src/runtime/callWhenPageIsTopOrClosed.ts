import { watch } from 'vue'
import { getPageStack, stack } from './stack'

/**
 * Calls a function once the user has returned to a page or closed it, or immediately if the user is already there or
 * the page is already closed. `isBack` is true if the user is on the page.
 */
export function callWhenPageIsTopOrClosed(pageId: string | undefined, callback: (isBack: boolean) => void) {
  const isOnPage = () => stack.top?.id === pageId
  const isPageClosed = () => !getPageStack().some(([id]) => id === pageId)
  const isFinished = () => !stack.pendingNavigations && (isOnPage() || isPageClosed())
  if (isFinished()) return callback(isOnPage())
  // Use `flush: 'sync'`: `openLoginAndWait` has to read `isReturningFromLogin` before `returnAfterLogin` resets it.
  const stopWatching = watch(
    isFinished,
    () => {
      stopWatching()
      callback(isOnPage())
    },
    { flush: 'sync' },
  )
}
