/*
 * Checks the wording behind a price, and the card made from the JSON text of a kept mall goods.
 */
import { expect, test } from 'vitest'
import { keptGoodsCard, perUnit } from './goodsCards'

test.each([
  ['元', '元'],
  ['', '元'],
  [undefined, '元'],
  ['斤', '元/斤'],
])('a price with the unit %o says %s', (unit, words) => expect(perUnit(unit)).toBe(words))

test('a kept goods of the mall is priced in cents; one whose text is broken still has its card', () => {
  const data = JSON.stringify({ cover: '/pan.png', title: '铁锅', price: 1990, sale: 3, type: 2 })
  const card = { id: 5, shop: 'Lumaro商城', price: '19.90', name: '铁锅', sold: 3 }
  expect(keptGoodsCard({ id: 5, type: 2, good_id: 9, data })).toMatchObject(card)
  // The text '{' doesn't parse, so every field is missing: the price falls back to 0, while the id
  // comes from the record itself.
  expect(keptGoodsCard({ id: 5, type: 2, data: '{' })).toMatchObject({ id: 5, price: '0.00' })
})
