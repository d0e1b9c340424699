import { expect, test } from 'vitest'
import { cellsOf, turnTo } from './lottery'
import { cardGround, discountOf } from './members'

test('the wheel goes on clockwise and stops with the won cell just past the pointer', () => {
  const first = turnTo(2, 6, 0)
  expect([first, turnTo(0, 6, first)]).toEqual([1681, 3241])
  for (const cells of [1, 5, 7, 11]) {
    let turned = 0
    for (let cell = 0; cell < cells; cell++) {
      const next = turnTo(cell, cells, turned)
      expect(next - turned).toBeGreaterThan(1080)
      expect((next + (cell * 360) / cells) % 360).toBeCloseTo(1)
      turned = next
    }
  }
})

test('what is no list of prizes makes no wheel', () => {
  for (const prizes of [undefined, '', '谢谢', '{"ids":1}', 'null']) expect(cellsOf({ prizes })).toEqual([])
  expect(cellsOf({ prizes: '[{"ids":1,"prize":"谢谢参与"}]' })).toHaveLength(1)
})

test('cards tell the discount with one decimal, and have the first colours unless a text names others', () => {
  expect([100, '85', 0, undefined].map((percent) => discountOf({ merchant_good_discount: percent }))).toEqual([
    '10.0',
    '8.5',
    '0.0',
    '0.0',
  ])
  const first = cardGround({ card_color: '1' })
  expect(cardGround({ card_color: '7' })).toContain('#8774f1')
  for (const card_color of ['8', '', undefined, 2 as unknown as string]) expect(cardGround({ card_color })).toBe(first)
})
