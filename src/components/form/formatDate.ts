import { formatTime } from '@/common/time'

/**
 * The kinds of dates and times that a user can choose with wheels, with an example of each format:
 *
 * - `date`: 2026-03-05
 * - `month`: 2026-03
 * - `time`: 09:05
 * - `dateTime`: 2026-03-05 09:05
 * - `dateHour`: 2026-03-05 09:00, always a full hour
 */
export type DateKind = 'date' | 'month' | 'time' | 'dateTime' | 'dateHour'

export function formatDate(date: Date, pattern = 'YYYY-MM-DD') {
  const secondsSince1970 = date.getTime() / 1000
  return formatTime(secondsSince1970, pattern)
}
