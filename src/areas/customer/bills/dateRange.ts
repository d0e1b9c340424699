import { formatTime } from '@/common/time'

/** Formats a date range for the server. If `to` is empty, the range has no end. */
const formatDateRange = (from: string, to: string) => `${from} 至 ${to}`

const secondsPerDay = 86_400

/**
 * Returns the date range of the bills to load. By default, the range starts on the first of the month, or one day
 * earlier if today is the first, so that users still find a payment from the previous evening. The default range has no
 * end. If it is already tomorrow in China, an end date from the phone's clock would leave out the latest bills.
 */
export function getBillDateRange(from = '', to = '') {
  if (from) return formatDateRange(from, to)
  const now = Date.now() / 1000
  const firstOfMonth = formatTime(now, 'YYYY-MM-01')
  const yesterday = formatTime(now - secondsPerDay, 'YYYY-MM-DD')
  return formatDateRange(yesterday < firstOfMonth ? yesterday : firstOfMonth, '')
}

/** Returns the date range of a whole month, such as "2024-02". */
export function getMonthDateRange(yearAndMonth: string) {
  const [year, month] = yearAndMonth.split('-').map(Number)
  // `Date` counts months from 0, so `month` is the next month here. Its day 0 is the last day of the requested month.
  const lastDay = new Date(year!, month!, 0).getDate()
  return formatDateRange(`${yearAndMonth}-01`, `${yearAndMonth}-${lastDay}`)
}

/** Formats the payment time of a bill. If the server has already formatted the time, returns it unchanged. */
export function formatPaymentTime(time?: string | number | null) {
  const isUnixTime = Boolean(Number(time))
  if (!isUnixTime) return String(time ?? '')
  // Two spaces separate the date from the time.
  return formatTime(time, 'YYYY-M-D  h:m:s')
}
