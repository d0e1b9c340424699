/*
 * Checks the text of price units and the conversion of mall favourites, whose product data is
 * saved as JSON text.
 */
import { expect, test } from 'vitest'
import { convertFavouriteToSavedProduct, formatPriceUnit } from './savedProducts'

// A missing unit, an empty one and 元 itself give the same text, which avoids "元/元".
test.each([
  ['元', '元'],
  ['', '元'],
  [undefined, '元'],
  ['斤', '元/斤'],
])('shows the price unit %o as "%s"', (unit, text) => expect(formatPriceUnit(unit)).toBe(text))

test('converts the price of a mall product from cents, and still shows a card if its data is invalid', () => {
  // The price of 1990 cents becomes 19.90.
  const data = JSON.stringify({ cover: '/pan.png', title: '铁锅', price: 1990, sale: 3, type: 2 })
  const product = { id: 5, shop: 'Lumaro商城', price: '19.90', name: '铁锅', sold: 3 }
  expect(convertFavouriteToSavedProduct({ id: 5, type: 2, good_id: 9, data })).toMatchObject(product)
  expect(convertFavouriteToSavedProduct({ id: 5, type: 2, data: '{' })).toMatchObject({ id: 5, price: '0.00' })
})
