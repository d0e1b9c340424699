import { $Loading } from './feedback'
import { getPageLeaveSignal } from './overlays'

/**
 * Shows the loading indicator until that is there, with a title of its own or the usual one. An answer that comes after its page has been left takes away no other
 * page's: the indicator has gone with the page.
 *
 *     const reply = await withLoading(api.user.sendSms({ mobile }), '发送中')
 */
export async function withLoading<Result>(coming: Promise<Result>, title: string | boolean = true) {
  if (title === false) return coming
  const visit = getPageLeaveSignal()
  $Loading(true, title === true ? '' : title)
  try {
    return await coming
  } finally {
    if (!visit.aborted) $Loading(false)
  }
}
