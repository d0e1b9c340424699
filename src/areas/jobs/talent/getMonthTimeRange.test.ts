/*
 * Checks a month's bounds by formatting the returned Unix seconds back into dates.
 */
import { expect, test } from 'vitest'
import { formatTime } from '@/common/time'
import { getMonthTimeRange } from './getMonthTimeRange'

// Covers February with and without a leap day, and December, where the next month's index is 12.
test.each([
  ['2027-02', '2027-02-01 00:00', '2027-02-28 00:00'],
  ['2028-02', '2028-02-01 00:00', '2028-02-29 00:00'],
  ['2026-12', '2026-12-01 00:00', '2026-12-31 00:00'],
])('requests the bills of %s from %s to %s', (month, firstDay, lastDay) => {
  const { start_time, end_time } = getMonthTimeRange(month)
  expect([start_time, end_time].map((time) => formatTime(time))).toEqual([firstDay, lastDay])
})
