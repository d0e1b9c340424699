import { $Loading } from './feedback'
import { getPageLeaveSignal } from './overlays'

/**
 * Shows the loading indicator until the promise settles, and returns the promise's result. Pass a string as `title` to
 * replace the indicator's usual text, or `false` to hide the indicator.
 *
 *     const reply = await withLoading(api.user.sendSms({ mobile }), '发送中')
 */
export async function withLoading<Result>(promise: Promise<Result>, title: string | boolean = true) {
  if (title === false) return promise
  const leaveSignal = getPageLeaveSignal()
  $Loading(true, title === true ? '' : title)
  try {
    return await promise
  } finally {
    // If the user has left the page, the indicator is already hidden. Hiding it again could hide the next page's
    // indicator.
    if (!leaveSignal.aborted) $Loading(false)
  }
}
