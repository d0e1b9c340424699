import { needsLogin, AbortedError, getErrorMessage, toastIfNoResponse, type Reply } from '@/api'
import { waitUntilServerIsUpToDate } from '@/api/staleData'
import { toast } from '@/common/feedback'
import { replace, createPageCheck } from '@/runtime'
import { openLoginAndWait } from '@/runtime/login'
import type { PagePath } from '@/runtime/pages'
import { getTopPage } from '@/runtime/stack'

/**
 * Redeems the ticket that an inspector has scanned, and replaces the current page with one that shows the result:
 *
 *     const redeem = () => redeemTicket(() => api.ticket.Write_off({ code }), ticket, 'pages/ticket/tickethxres')
 */
export async function redeemTicket(
  sendRequest: () => Promise<Reply<null>>,
  ticket: { data?: unknown; reload: () => unknown },
  resultPage: PagePath,
): Promise<unknown> {
  const isStillHere = createPageCheck()
  const page = getTopPage()
  try {
    const reply = await sendRequest()
    if (needsLogin(reply)) {
      const isLoggedIn = await openLoginAndWait(page)
      return isLoggedIn ? redeemTicket(sendRequest, ticket, resultPage) : undefined
    }
    const isRedeemed = reply.code === 1
    // If the inspector has opened another page in the meantime, show the result as a toast.
    if (!isStillHere()) return toast(isRedeemed ? '成功核销' : getErrorMessage(reply))
    const result = isRedeemed ? { type: 'suc' } : { type: 'err', text: getErrorMessage(reply, '') }
    return await replace(resultPage, result)
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    if (!isStillHere()) return toastIfNoResponse(error, '核销结果未知，请重新扫码确认')
    // Without a response, the ticket may still have been redeemed. Load its current status, so that the inspector
    // doesn't try again and get the message that the customer has already used it.
    await waitUntilServerIsUpToDate()
    ticket.data = undefined
    return ticket.reload()
  }
}
