/** Converts a date to a string with its Unix time in seconds. */
const toUnixTimeString = (date: Date) => String(Math.floor(date.getTime() / 1000))

/**
 * Returns the request parameters for loading the bills of a month such as "2026-03". `end_time` is the start of the
 * last day, because the server includes the whole day.
 */
export function getMonthTimeRange(yearAndMonth: string) {
  const [year, month] = yearAndMonth.split('-').map(Number) as [number, number]
  const monthIndex = month - 1
  const firstDay = new Date(year, monthIndex, 1)
  // Day 0 of the next month is the last day of this month.
  const lastDay = new Date(year, monthIndex + 1, 0)
  return { start_time: toUnixTimeString(firstDay), end_time: toUnixTimeString(lastDay) }
}
