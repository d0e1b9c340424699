import { watch } from 'vue'
import { getPageStack, stack } from './stack'

/**
 * Calls a function once the user has returned to a page or closed it. `isBack` is true if the user is on that page.
 * Calls the function immediately if one of these is already the case.
 */
export function callOnReturn(pageId: string | undefined, callback: (isBack: boolean) => void) {
  const isOnPage = () => stack.top?.id === pageId
  const isPageClosed = () => !getPageStack().some(([id]) => id === pageId)
  const isFinished = () => !stack.pendingNavigations && (isOnPage() || isPageClosed())
  if (isFinished()) return callback(isOnPage())
  const stopWatching = watch(
    isFinished,
    () => {
      stopWatching()
      callback(isOnPage())
    },
    { flush: 'sync' },
  )
}
