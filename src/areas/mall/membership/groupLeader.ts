import { api, retryOnce, toSuccessReply, type Reply } from '@/api'
import { toCents } from '@/common/money'
import { useAsyncData } from '@/components/show/useAsyncData'

/**
 * Loads the user's current term as a group leader (团长). Group leaders earn a commission when others buy products that
 * they have shared.
 */
export const useGroupLeaderTerm = () =>
  useAsyncData(() => api.third_goods.handleGetTeamMaster({}), {
    // The user may return from WeChat after paying for a new term.
    reloadOnShow: true,
    // A new term as a group leader costs the same, whether or not the user already is one.
    reloadBeforePayment: false,
    acceptAnySuccessCode: true,
    errorMessage: false,
  })

/** Returns the Unix time when the user's term as a group leader ends, or 0 if the user isn't a group leader. */
export function getLeaderTermEndTime({ data: term }: Pick<ReturnType<typeof useGroupLeaderTerm>, 'data'>) {
  if (!term) return 0
  return Number(term.end_time) || 0
}

/** Returns the same day and time in the next month. If that month is too short, returns its last day. */
export function addOneMonth(date: Date) {
  const result = new Date(date)
  result.setMonth(date.getMonth() + 1)
  // JavaScript turns February 31 into March 3. Day 0 is the last day of the previous month.
  const isNextMonthTooShort = result.getDate() !== date.getDate()
  if (isNextMonthTooShort) result.setDate(0)
  return result
}

/**
 * Returns the total commission that the user has earned by sharing products. Loads all pages of the commission list.
 * Throws an error if a page gets no response, because the total would be too low.
 */
export async function loadTotalCommission(): Promise<Reply<{ cents: number }>> {
  let cents = 0
  let previousRowsJson = ''
  for (let page = 1; ; page++) {
    const reply = await retryOnce(() => api.user.share_order({ page }))
    if (reply.code !== 1) {
      // After the last page, some servers return an error instead of an empty page.
      const isAfterLastPage = page > 1
      return isAfterLastPage ? toSuccessReply({ cents }) : { ...reply, data: { cents } }
    }

    const rows = reply.data
    const rowsJson = JSON.stringify(rows)
    // Servers without paging return the same rows for every page number.
    const isRepeated = rowsJson === previousRowsJson
    if (!Array.isArray(rows) || !rows.length || isRepeated) return toSuccessReply({ cents })
    previousRowsJson = rowsJson
    // Despite its name, `order_price` is the commission.
    for (const row of rows) cents += toCents(row?.order_price)
  }
}
