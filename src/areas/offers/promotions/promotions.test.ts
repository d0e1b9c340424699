/*
 * Checks the flash sale's day labels and end times, the countdown to midnight and the sold-out
 * rule, passing fixed dates in place of the current time.
 */
import { expect, test } from 'vitest'
import { getFlashSaleDays, getSecondsUntilMidnight } from './flashSale'
import { isSoldOut } from './promotedProducts'

test.each([
  ['2026-04-30T09:00', ['今日', '明日', '5月2日', '5月3日', '5月4日']],
  ['2026-12-31T23:59', ['今日', '明日', '1月2日', '1月3日', '1月4日']],
])('labels today, tomorrow and the next three days from %s', (now, names) => {
  const days = getFlashSaleDays(new Date(now))
  expect(days.map(({ name }) => name)).toEqual(names)
  expect(days[0]!.lastSecond).toBe(new Date(`${now.slice(0, 10)}T23:59:59`).getTime() / 1000)
  // Holds only in time zones where the clocks don't change during these days.
  expect(days[4]!.lastSecond - days[0]!.lastSecond).toBe(4 * 86_400)
})

// In the second case 1.5 seconds are left, which round down to 1.
test.each([
  ['2026-03-05T10:00:00.500', 13 * 3600 + 59 * 60 + 59],
  ['2026-03-05T23:59:58.500', 1],
])('counts only whole seconds from %s until midnight', (now, seconds) => {
  expect(getSecondsUntilMidnight(new Date(now))).toBe(seconds)
})

test('never treats a product with an empty or unlimited stock as sold out', () => {
  const stocks = [0, '0', -2, 1, '', undefined, null as never, '无限大']
  // Without the check for empty text, null would count as sold out, because `Number(null)` is 0.
  expect(stocks.map((good_stock) => isSoldOut({ good_stock }))).toEqual([true, true, true, ...Array(5).fill(false)])
})
