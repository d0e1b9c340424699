import { formatTime } from '@/common/time'

/** Two days as the server reads them. An end that isn't chosen stays open. */
const period = (from: string, to: string) => `${from} 至 ${to}`

/** The chosen days; without a first one this month until today. */
export function chosenPeriod(from = '', to = '') {
  if (from) return period(from, to)
  const today = Date.now() / 1000
  return period(formatTime(today, 'YYYY-MM-01'), formatTime(today, 'YYYY-MM-D'))
}

/** A whole month, written 2024-02. */
export function monthPeriod(month: string) {
  const [year, number] = month.split('-').map(Number)
  return period(`${month}-01`, `${month}-${new Date(year!, number!, 0).getDate()}`)
}

/** When a bill was paid: texts stand as they come, Unix seconds are written out. */
export const paidAt = (time?: string | number | null) =>
  Number(time) ? formatTime(time, 'YYYY-M-D  h:m:s') : String(time ?? '')
