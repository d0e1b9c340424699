/*
 * Checks that a week gets seven bars and that the scale and the height limits give the expected
 * heights.
 */
import { expect, test } from 'vitest'
import { getWeeklyIncomeBars } from './getWeeklyIncomeBars'

test('the chart has seven bars even before the end of the week', () => {
  const bars = getWeeklyIncomeBars([
    { week: '星期一', num: '12.50' },
    { week: '星期二', num: 0 },
    { week: '星期三', num: 0.2 },
  ])
  expect(bars.map(({ week }) => week)).toEqual(['星期一', '星期二', '星期三', '周四', '周五', '周六', '周末'])
  // The highest income, 12.5, selects 10 rpx per yuan. That makes 125 for Monday, while 0.2 yuan
  // would give 2 and is raised to 5.
  expect(bars.map(({ height }) => height)).toEqual([125, 0, 5, 0, 0, 0, 0])
  expect(getWeeklyIncomeBars(null).map(({ height }) => height)).toEqual(Array(7).fill(0))
})

test.each([
  [0.99, 99],
  [99.99, 299.97],
  [100, 50],
  [4999, 249.95],
  [90_000, 300],
])('if %d yuan is the highest daily income, its bar has a height of %d rpx', (num, height) => {
  expect(getWeeklyIncomeBars([{ week: '周一', num }])[0]!.height).toBeCloseTo(height)
})
