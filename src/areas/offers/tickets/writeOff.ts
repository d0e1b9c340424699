import { needsLogin, AbortedError, getErrorMessage, toastNoResponse, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { replace, createPageCheck } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'

/**
 * Writes off what somebody shows at the gate; a page of its own says how that went:
 *
 *     const confirm = () => writeOff(() => api.ticket.Write_off({ code }), ticket, 'pages/ticket/tickethxres')
 */
export async function writeOff(
  call: () => Promise<Reply<null>>,
  ticket: { data?: unknown; reload: () => unknown },
  results: PagePath,
): Promise<unknown> {
  const isStillHere = createPageCheck()
  const page = getTopPage()
  try {
    const reply = await call()
    if (needsLogin(reply)) return (await openLoginAndWait(page)) && writeOff(call, ticket, results)
    const done = reply.code === 1
    // Whoever has gone on to the next ticket still has to know about this one.
    if (!isStillHere()) return toast(done ? '成功核销' : getErrorMessage(reply))
    return await replace(results, done ? { type: 'suc' } : { type: 'err', text: getErrorMessage(reply, '') })
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    if (!isStillHere()) return toastNoResponse(error, '不知道刚才那张票核销了没有，请再看一下')
    // The ticket may be written off all the same, and a second try would call it used: first see how it stands.
    ticket.data = undefined
    return ticket.reload()
  }
}
