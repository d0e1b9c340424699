import { $Loading } from './feedback'
import { getPageLeaveSignal } from './overlays'

/**
 * Shows the loading indicator until the promise settles, and returns its result. Pass a string as `title` to replace
 * the usual text, or `false` to show no indicator.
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
    // Leaving the page has already hidden the indicator. Hiding it again could affect the indicator of the next page.
    if (!leaveSignal.aborted) $Loading(false)
  }
}
