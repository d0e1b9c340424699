/*
 * Checks the cart calculations on plain rows, without a server, starting from three pieces that
 * cost 9.9 + 2 × 22 = 53.9, or 5390 cents.
 */
import { expect, test } from 'vitest'
import {
  changeLaundryItemQuantity,
  countLaundryPieces,
  countPiecesOfLaundryItem,
  estimateLaundryPriceInCents,
} from './cart'
import type { CartRow } from './replies'

const shirt = { clean_id: 102, sell_price: '9.9' }
const shoes = { clean_id: 201, sell_price: 22 }
const cart: CartRow[] = [
  { ...shirt, sum: 1 },
  { ...shoes, sum: '2' },
]

// The added piece has only a string ID, so it must match the shirt's numeric one and keep that
// row's price: 2 × 9.9 + 2 × 22 = 63.8, or 6380 cents.
test.each([
  ['adds a piece', { clean_id: '102' }, 1, [2, 2], 4, 6380],
  ['removes the row with the last piece', shirt, -1, [2], 2, 4400],
  ['removes one of several pieces', shoes, -1, [1, 1], 2, 3190],
  ['adds a new item at the end', { clean_id: 301, sell_price: 39 }, 1, [1, 2, 1], 4, 9290],
  ['ignores the removal of an item that isn’t in the cart', { clean_id: 301, sell_price: 39 }, -1, [1, 2], 3, 5390],
] as const)('%s', (_, item, change, quantities, pieceCount, cents) => {
  // All cases share `cart`, so a change must not modify its rows.
  const adjustedCart = changeLaundryItemQuantity(cart, item, change)
  // Untouched rows keep their original `sum`, such as the string '2'.
  expect(adjustedCart.map(({ sum }) => Number(sum))).toEqual(quantities)
  expect([countLaundryPieces(adjustedCart), estimateLaundryPriceInCents(adjustedCart)]).toEqual([pieceCount, cents])
})

test('counts the pieces of a single item', () => {
  expect(countPiecesOfLaundryItem(cart, { clean_id: '201' })).toBe(2)
  expect(countPiecesOfLaundryItem(cart, { clean_id: 301 })).toBe(0)
})
