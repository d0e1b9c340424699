/*
 * Checks the bars of an unfinished or empty week, and their heights around the limits of the
 * scales.
 */
import { expect, test } from 'vitest'
import { barsOf } from './week'

test('a week has seven bars, also before it is over', () => {
  const bars = barsOf([
    { week: '星期一', num: '12.50' },
    { week: '星期二', num: 0 },
    { week: '星期三', num: 0.2 },
  ])
  expect(bars.map(({ week }) => week)).toEqual(['星期一', '星期二', '星期三', '周四', '周五', '周六', '周末'])
  expect(bars.map(({ high }) => high)).toEqual([125, 0, 5, 0, 0, 0, 0])
  expect(barsOf(null).map(({ high }) => high)).toEqual(Array(7).fill(0))
})

// A limit belongs to the next scale: 99.99 is multiplied by 3, but 100 by 0.5. 90,000 × 0.01 would
// be 900, so it is capped at 300.
test.each([
  [0.99, 99],
  [99.99, 299.97],
  [100, 50],
  [4999, 249.95],
  [90_000, 300],
])('where the best day brought %d yuan, its bar is %d high', (num, high) => {
  expect(barsOf([{ week: '周一', num }])[0]!.high).toBeCloseTo(high)
})
