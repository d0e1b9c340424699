/*
 * Checks that a choice of today moves to tomorrow, also across the end of a month or year, and
 * that later dates stay.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toBookableRepairDate } from './repair'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  ['2026-03-05', '2026-03-05', '2026-03-06(周五)'],
  ['2026-02-28', '2026-02-28', '2026-03-01(周日)'],
  ['2026-12-31', '2026-12-31', '2027-01-01(周五)'],
  ['2026-03-05', '2026-04-05', '2026-04-05(周日)'],
  ['2026-03-05', '2026-03-06(周五)', '2026-03-06(周五)'],
])('on %s, a buyer who chooses %s books the repair for %s', (today, chosenDate, bookedDate) => {
  // Fixed first, because `toBookableRepairDate` reads the clock to recognise today.
  vi.setSystemTime(new Date(`${today}T15:00:00`))
  expect(toBookableRepairDate(chosenDate)).toBe(bookedDate)
})
