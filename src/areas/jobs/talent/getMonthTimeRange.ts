const toUnixTime = (date: Date) => String(Math.floor(date.getTime() / 1000))

/**
 * Returns the time range for requesting the bills of a month such as "2026-03". The range ends at the start of the last
 * day, and the server includes the bills of that day.
 */
export function getMonthTimeRange(yearAndMonth: string) {
  const [year, month] = yearAndMonth.split('-').map(Number) as [number, number]
  // `Date` counts months from 0. Day 0 is the last day of the previous month.
  const firstDay = new Date(year, month - 1, 1)
  const lastDay = new Date(year, month, 0)
  return { start_time: toUnixTime(firstDay), end_time: toUnixTime(lastDay) }
}
