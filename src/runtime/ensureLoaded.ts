import { AbortedError, toastIfNoResponse } from '@/common/errors'
import { withLoading } from '@/common/withLoading'
import { createPageCheck, emitPageEvent, stack } from './stack'

/**
 * Waits for data that an action needs. Returns false if the action must stop, because the data hasn't loaded or the
 * user has left the page. Tells the user if the data hasn't loaded.
 *
 *     if (!(await ensureLoaded(waitForUser()))) return
 */
export async function ensureLoaded(...requiredData: (Promise<unknown> | undefined)[]) {
  const isStillHere = createPageCheck()
  try {
    await withLoading(Promise.all(requiredData))
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    // Only show a message if there was no response. If the server has refused a request, the user has already seen its
    // message.
    if (isStillHere()) toastIfNoResponse(error)
    return false
  }
  return isStillHere()
}

/**
 * Waits for all data of the top page, and retries if loading has failed. Returns false if the action that needs the
 * data must stop. `submit` and `createPayHandler` already call this. Call it before passing loaded data on to another
 * page:
 *
 *     if (await ensurePageLoaded()) await push('pages/…', { price: product.data?.price })
 */
export function ensurePageLoaded(...otherData: (Promise<unknown> | undefined)[]) {
  // The page's loaders listen to this event, and return a promise for their data.
  return ensureLoaded(emitPageEvent(stack.top, 'beforeSubmit'), ...otherData)
}
