/*
 * Checks the lottery and membership card helpers with fixed values, without a server or a page.
 */
import { expect, test } from 'vitest'
import { getWheelRotation, parseLotteryCells } from './lottery'
import { formatMemberDiscount, getCardGradient } from './members'

test('turns the lottery wheel clockwise and stops it with the winning cell at the pointer', () => {
  const firstRotation = getWheelRotation(2, 6, 0)
  // From 0, 360 + 1440 - 120 + 1 = 1681. The next draw first completes the started turn to 1800,
  // then adds 1440 + 1.
  expect([firstRotation, getWheelRotation(0, 6, firstRotation)]).toEqual([1681, 3241])
  for (const cellCount of [1, 5, 7, 11]) {
    let rotation = 0
    for (let cellIndex = 0; cellIndex < cellCount; cellIndex++) {
      const nextRotation = getWheelRotation(cellIndex, cellCount, rotation)
      // A cell's angle stays below 360, so more than three of the four additional turns remain.
      expect(nextRotation - rotation).toBeGreaterThan(1080)
      expect((nextRotation + (cellIndex * 360) / cellCount) % 360).toBeCloseTo(1)
      rotation = nextRotation
    }
  }
})

test('shows no lottery wheel if the server sends anything other than a list of cells', () => {
  // The last two strings are valid JSON, so parsing alone doesn't rule them out.
  for (const prizes of [undefined, '', '谢谢', '{"ids":1}', 'null']) expect(parseLotteryCells({ prizes })).toEqual([])
  expect(parseLotteryCells({ prizes: '[{"ids":1,"prize":"谢谢参与"}]' })).toHaveLength(1)
})

test('formats the member discount with one decimal', () => {
  const percentages = [100, '85', 0, undefined]
  const discounts = percentages.map((percentage) => formatMemberDiscount({ merchant_good_discount: percentage }))
  expect(discounts).toEqual(['10.0', '8.5', '10.0', '10.0'])
})

test('falls back to the first card style if the style is unknown', () => {
  const firstStyle = getCardGradient({ card_color: '1' })
  expect(getCardGradient({ card_color: '7' })).toContain('#8774f1')
  // As an object key, the number 2 would find style 2, so the helper has to check the type.
  for (const card_color of ['8', '', undefined, 2 as unknown as string])
    expect(getCardGradient({ card_color })).toBe(firstStyle)
})
