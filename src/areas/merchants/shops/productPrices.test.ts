/*
 * Fixes how a unit price is chosen, carried in a URL, labelled with its unit and totalled for an
 * order. The pricing cases and the cart cases share the same products, so changing a price in one
 * of them moves the expected amounts in both. Prices go in as yuan, in numbers or strings, and are
 * compared in whole cents.
 */
import { expect, test } from 'vitest'
import type { MerchantProductVariant, MerchantProduct } from '@/records/merchantProduct'
import {
  createOrderLines,
  getSeckillParam,
  parsePriceType,
  formatProductPriceUnit,
  getOrderLinesTotalInYuan,
  getUnitPriceInCents,
  type PriceType,
} from './productPrices'

const smallBag: MerchantProductVariant = { id: 1, name: '小袋', price: '0.1', activity_price: 0.05 }
const largeBag: MerchantProductVariant = { id: '2', name: '大袋', price: 0.2 }
const rice: MerchantProduct = { id: 21, good_price: 45, activity_price: '39.9', kill_price: 9.9 }
const beans: MerchantProduct = { id: 22, good_price: '12.50', activity_price: 0, goodNorm: [] }
const oil: MerchantProduct = { id: 23, good_price: 78, activity_price: 60, goodNorm: [smallBag, largeBag] }

// A variant price of '0.00' is a real price and gives 0, while an empty string or a text counts as
// no price and gives the product's 7800. A promotional price of 0 is different: it means no
// promotion, so beans cost the regular 1250.
test.each<[string, MerchantProduct, MerchantProductVariant | undefined, PriceType, number]>([
  ['the regular price, even during a promotion', rice, undefined, 'regular', 4500],
  ['the promotional price', rice, undefined, 'activity', 3990],
  ['the flash sale price', rice, undefined, 'flash', 990],
  ['the regular price if there is no promotion', beans, undefined, 'activity', 1250],
  ['the regular price if there is no flash sale', beans, undefined, 'flash', 1250],
  ['the price of a variant', oil, smallBag, 'activity', 10],
  ['0 for a free variant', oil, { id: 3, price: '0.00' }, 'activity', 0],
  ["the product's price if a variant has no price", oil, { id: 3, price: '' }, 'activity', 7800],
  ["the product's price if the price of a variant is a text", oil, { id: 3, price: '面议' }, 'regular', 7800],
  ['the regular price of a product with variants, even during a promotion', oil, undefined, 'activity', 7800],
  ['0 if the product has no valid price', { id: 1, good_price: '面议' }, undefined, 'regular', 0],
])('returns %s', (_what, product, variant, priceType, cents) =>
  expect(getUnitPriceInCents(product, variant, priceType)).toBe(cents),
)

test.each(['regular', 'activity', 'flash'] as const)('passes the price type "%s" on in a URL parameter', (priceType) =>
  expect(parsePriceType(getSeckillParam(priceType))).toBe(priceType),
)

// The currency in front of the slash is dropped, so '元/瓶' becomes '/瓶'. The unit disappears when
// the variant name '10公斤/袋' already contains 公斤, but '深度保洁' says nothing about hours, so '/小时'
// stays.
test.each([
  [{}, ''],
  [{ good_price_unit: '元' }, ''],
  [{ good_price_unit: '份' }, '/份'],
  [{ good_price_unit: '元/瓶' }, '/瓶'],
  [{ good_price_unit: '小时', norm_name: '深度保洁' }, '/小时'],
  [{ good_price_unit: '元/公斤', norm_name: '10公斤/袋' }, ''],
])('shows the unit of %j as %j', (product, unit) => expect(formatProductPriceUnit(product)).toBe(unit))

test('sorts order lines like the products and leaves out cart rows that cannot be ordered', () => {
  // Row 8 names an unlisted product, row 9 a variant that oil doesn't have, and row 10 has a
  // quantity of 0. Row 11 is left out because oil now has variants and the row names none.
  const cartRows = [
    { id: 5, good_id: 23, norm_id: 2, good_num: '1', distribution_id: 7 },
    { id: 6, good_id: 23, norm_id: '1', good_num: 1 },
    { id: 7, good_id: '21', norm_id: '', good_num: 2 },
    { id: 8, good_id: 99, good_num: 4 },
    { id: 9, good_id: 23, norm_id: 3, good_num: 4 },
    { id: 10, good_id: 22, norm_id: null, good_num: 0 },
    // The product had no variants when the buyer added it to the cart.
    { id: 11, good_id: 23, norm_id: 0, good_num: 1 },
  ]
  const lines = createOrderLines([rice, beans, oil], cartRows, 'activity')
  expect(lines.map(({ cart_id, norm_name, cents, num }) => [cart_id, norm_name, cents, num])).toEqual([
    [7, '', 3990, 2],
    [5, '大袋', 20, 1],
    [6, '小袋', 10, 1],
  ])
  expect(lines[1]).toMatchObject({ id: 23, norm_id: '2', distribution_id: 7, good_price: 0.2 })
  // Adding 0.1 and 0.2 as floating-point numbers would result in 0.30000000000000004.
  expect(getOrderLinesTotalInYuan(lines.slice(1))).toBe('0.30')
})

// Unlike row 11 above, this row has the id 0 and no `norm_id`, and it still gives a line. Oil has
// no `kill_price`, so even in a flash sale it costs the regular 78 yuan, 7800 cents.
test('orders a product without one of its variants if the user has chosen it in a flash sale instead of the cart', () =>
  expect(createOrderLines([oil], [{ id: 0, good_id: 23, good_num: 1 }], 'flash')).toMatchObject([{ cents: 7800 }]))
