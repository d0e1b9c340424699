/*
 * Checks the date ranges sent to the server, with the clock fixed because the default range
 * depends on today.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getBillDateRange, getMonthDateRange } from './dateRange'

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 4, 7, 12) }))
afterEach(() => vi.useRealTimers())

test.each([
  ['', '', '2024-05-01 至 '],
  ['', '2024-04-30', '2024-05-01 至 '],
  ['2024-04-01', '', '2024-04-01 至 '],
  ['2024-04-01', '2024-04-30', '2024-04-01 至 2024-04-30'],
])('requests the bills from "%s" to "%s" as "%s"', (from, to, dateRange) => {
  // An end date without a start date is ignored, so the second row gets the default range.
  expect(getBillDateRange(from, to)).toBe(dateRange)
})

test('still lists the payments of the last evening on the first day of a month', () => {
  vi.setSystemTime(new Date(2024, 4, 1, 7))
  expect(getBillDateRange()).toBe('2024-04-30 至 ')
})

test('ends a month with its own last day, whatever day it is today', () => {
  // On the 31st, merely switching today's date to February would overflow into March. For
  // "2024-02", `new Date(2024, 2, 0)` gives 29 February.
  vi.setSystemTime(new Date(2024, 0, 31))
  expect(['2024-02', '2023-02', '2023-01', '2023-12'].map(getMonthDateRange)).toEqual([
    '2024-02-01 至 2024-02-29',
    '2023-02-01 至 2023-02-28',
    '2023-01-01 至 2023-01-31',
    '2023-12-01 至 2023-12-31',
  ])
})
