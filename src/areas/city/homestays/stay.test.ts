/*
 * Checks that nights are counted by calendar day, with 0 for missing or reversed dates, and that
 * prices stay exact.
 */
import { expect, test } from 'vitest'
import { feeOf, nightsBetween } from './stay'

test.each([
  ['2027-01-01', '2027-01-04', 3],
  ['2026-12-31', '2027-1-1', 1],
  // The clocks are put forward, then back.
  ['2026-03-28', '2026-03-30', 2],
  ['2026-10-24', '2026-10-26', 2],
  ['2028-02-28', '2028-03-01', 2],
  ['2027-01-04', '2027-01-04', 0],
  ['2027-01-04', '2027-01-01', 0],
  [undefined, '2027-01-04', 0],
])('from %s to %s it is %i nights', (first, last, nights) => {
  expect(nightsBetween(first, last)).toBe(nights)
})

test('a stay costs its nights, exact to the cent', () => {
  expect(feeOf({ total_fee: '128.80' }, 3)).toBe('386.40')
  // In floating point, 0.1 * 3 is 0.30000000000000004, so the multiplication has to happen in
  // cents: 10 * 3 = 30.
  expect(feeOf({ total_fee: 0.1 }, 3)).toBe('0.30')
})
