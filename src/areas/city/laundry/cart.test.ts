import { expect, test } from 'vitest'
import { estimateOf, piecesIn, piecesOf, withPiece } from './cart'
import type { CartRow } from './replies'

const shirt = { clean_id: 102, sell_price: '9.9' }
const shoes = { clean_id: 201, sell_price: 22 }
const cart: CartRow[] = [
  { ...shirt, sum: 1 },
  { ...shoes, sum: '2' },
]

test.each([
  ['one more', { clean_id: '102' }, 1, [2, 2], 4, 6380],
  ['the last one less', shirt, -1, [2], 2, 4400],
  ['one of several less', shoes, -1, [1, 1], 2, 3190],
  ['something new comes last', { clean_id: 301, sell_price: 39 }, 1, [1, 2, 1], 4, 9290],
  ['nothing less of what isn’t there', { clean_id: 301, sell_price: 39 }, -1, [1, 2], 3, 5390],
] as const)('%s', (_, garment, by, sums, pieces, cents) => {
  const now = withPiece(cart, garment, by)
  expect(now.map(({ sum }) => Number(sum))).toEqual(sums)
  expect([piecesIn(now), estimateOf(now)]).toEqual([pieces, cents])
})

test('a garment shows its own pieces', () => {
  expect(piecesOf(cart, { clean_id: '201' })).toBe(2)
  expect(piecesOf(cart, { clean_id: 301 })).toBe(0)
})
