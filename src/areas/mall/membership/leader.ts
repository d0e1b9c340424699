import { api } from '@/api'
import { toCents } from '@/common/money'

/** When the user's term as the leader of a buying group ends, in Unix seconds; nothing when he is none. */
export async function leaderEnd() {
  const { data } = await api.third_goods.handleGetTeamMaster({})
  return (data && Number(data.end_time)) || undefined
}

/** The same day and time a month later, or the last day of a month that is too short. */
export function monthLater(from: Date) {
  const later = new Date(from)
  later.setMonth(from.getMonth() + 1)
  if (later.getDate() !== from.getDate()) later.setDate(0)
  return later
}

/** All that the user has earned by sharing goods, in cents. */
export async function earnedCents() {
  let sum = 0
  let last = ''
  for (let page = 1; ; page++) {
    const reply = await api.user.share_order({ page }).catch(() => undefined)
    // What has been added up counts; only a sum that never began is unknown.
    if (reply?.code !== 1) return page > 1 ? sum : undefined
    const { data } = reply
    const text = JSON.stringify(data)
    // A server that knows no pages sends the same again.
    if (!Array.isArray(data) || !data.length || text === last) return sum
    last = text
    sum += data.reduce((cents, one) => cents + toCents(one?.order_price), 0)
  }
}
