/*
 * Checks that a month's window ends at 00:00 on its last day.
 */
import { expect, test } from 'vitest'
import { formatTime } from '@/common/time'
import { monthWindow } from './month'

// For December, `new Date(2026, 12, 0)` is day 0 of January 2027, so 31 December.
test.each([
  ['2027-02', '2027-02-01 00:00', '2027-02-28 00:00'],
  ['2028-02', '2028-02-01 00:00', '2028-02-29 00:00'],
  ['2026-12', '2026-12-01 00:00', '2026-12-31 00:00'],
])('the bills of %s are those from %s to %s', (month, first, last) => {
  const { start_time, end_time } = monthWindow(month)
  expect([start_time, end_time].map((time) => formatTime(time))).toEqual([first, last])
})
