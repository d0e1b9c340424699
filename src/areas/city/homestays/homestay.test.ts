import { expect, test } from 'vitest'
import { countNightsBetween, getStayPriceInYuan } from './homestay'

test.each([
  ['2027-01-01', '2027-01-04', 3],
  ['2026-12-31', '2027-1-1', 1],
  // The clocks go forward during the first of these two stays, and back during the second.
  ['2026-03-28', '2026-03-30', 2],
  ['2026-10-24', '2026-10-26', 2],
  ['2028-02-28', '2028-03-01', 2],
  ['2027-01-04', '2027-01-04', 0],
  ['2027-01-04', '2027-01-01', 0],
  [undefined, '2027-01-04', 0],
])('a stay from %s to %s has %i nights', (firstDate, lastDate, nights) => {
  expect(countNightsBetween(firstDate, lastDate)).toBe(nights)
})

test('calculates the price of a stay exactly to the cent', () => {
  expect(getStayPriceInYuan({ total_fee: '128.80' }, 3)).toBe('386.40')
  expect(getStayPriceInYuan({ total_fee: 0.1 }, 3)).toBe('0.30')
})
