import { api, toSuccessReply, retryOnce, type Reply } from '@/api'
import { toCents } from '@/common/money'
import { useAsyncData } from '@/components/show/useAsyncData'

/** The user's term as the leader of a buying group; `endOf` tells when it ends. */
export const useLeaderTerm = () =>
  useAsyncData(() => api.third_goods.handleGetTeamMaster({}), {
    reloadOnShow: true,
    ignoreCode: true,
    errorMessage: '',
  })

/** In Unix seconds; 0 when he is none. */
export const endOf = ({ data }: Pick<ReturnType<typeof useLeaderTerm>, 'data'>) => Number(data && data.end_time) || 0

/** The same day and time a month later, or the last day of a month that is too short. */
export function monthLater(from: Date) {
  const later = new Date(from)
  later.setMonth(from.getMonth() + 1)
  if (later.getDate() !== from.getDate()) later.setDate(0)
  return later
}

/** All that the user has earned by sharing goods, in cents. */
export async function earned(): Promise<Reply<{ cents: number }>> {
  let cents = 0
  let last = ''
  for (let page = 1; ; page++) {
    const reply = await retryOnce(() => api.user.share_order({ page }))
    // Behind the last page some servers refuse. What gets lost leaves the sum unknown.
    if (reply.code !== 1) return page > 1 ? toSuccessReply({ cents }) : { ...reply, data: { cents } }
    const { data } = reply
    const text = JSON.stringify(data)
    // A server that knows no pages sends the same again.
    if (!Array.isArray(data) || !data.length || text === last) return toSuccessReply({ cents })
    last = text
    cents += data.reduce((sum, one) => sum + toCents(one?.order_price), 0)
  }
}
