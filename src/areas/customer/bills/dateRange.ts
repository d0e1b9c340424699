import { formatTime } from '@/common/time'

/** Formats a date range as the server expects it. An empty end date leaves the range open. */
const formatDateRange = (from: string, to: string) => `${from} 至 ${to}`

/** Returns the date range that the user has chosen. Without a start date, it's the current month until today. */
export function getChosenDateRange(from = '', to = '') {
  if (from) return formatDateRange(from, to)
  const now = Date.now() / 1000
  return formatDateRange(formatTime(now, 'YYYY-MM-01'), formatTime(now, 'YYYY-MM-D'))
}

/** Returns the date range of a whole month, which is given as "2024-02". */
export function getMonthDateRange(yearAndMonth: string) {
  const [year, month] = yearAndMonth.split('-').map(Number)
  // Day 0 of the following month is the last day of this month. `Date` counts months from 0.
  const lastDay = new Date(year!, month!, 0).getDate()
  return formatDateRange(`${yearAndMonth}-01`, `${yearAndMonth}-${lastDay}`)
}

/** Formats the payment time of a bill. The server sends Unix seconds, or text that is shown unchanged. */
export function formatPaymentTime(time?: string | number | null) {
  const isUnixTime = Boolean(Number(time))
  return isUnixTime ? formatTime(time, 'YYYY-M-D  h:m:s') : String(time ?? '')
}
