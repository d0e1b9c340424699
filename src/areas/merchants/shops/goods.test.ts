/*
 * Pins the price of one unit under each offer, then follows cart rows through `orderLines` to a
 * total in yuan. The shared records mix numbers and strings in prices and ids, so conversion and
 * id matching are exercised too. Amounts stay in whole cents until `totalOf` formats them.
 */
import { expect, test } from 'vitest'
import { offerOf, orderLines, perUnit, seckillOf, totalOf, unitCents, type Offer } from './goods'
import type { GoodsNorm, MerchantGoodsRecord } from '@/records/merchantGoods'

/**
 * The variant's own `activity_price` is ignored: under the offer 'activity' it still costs 10
 * cents, not 5.
 */
const small: GoodsNorm = { id: 1, name: '小袋', price: '0.1', activity_price: 0.05 }
const large: GoodsNorm = { id: '2', name: '大袋', price: 0.2 }
const rice: MerchantGoodsRecord = { id: 21, good_price: 45, activity_price: '39.9', kill_price: 9.9 }
const beans: MerchantGoodsRecord = { id: 22, good_price: '12.50', activity_price: 0, goodNorm: [] }
const oil: MerchantGoodsRecord = { id: 23, good_price: 78, activity_price: 60, goodNorm: [small, large] }

// A price that yields no positive cents falls through to the next: flash sale, variant, promotion,
// regular. Having variants switches the promotion off, so oil costs 7800 rather than 6000 before
// one is chosen.
test.each<[string, MerchantGoodsRecord, GoodsNorm | undefined, Offer, number]>([
  ['a promotion is off where the page shows regular prices', rice, undefined, 'regular', 4500],
  ['a promotion holds where it is shown', rice, undefined, 'activity', 3990],
  ['a flash sale beats both', rice, undefined, 'flash', 990],
  ['no promotion runs', beans, undefined, 'activity', 1250],
  ['no flash sale runs', beans, undefined, 'flash', 1250],
  ['a variant has its own price', oil, small, 'activity', 10],
  ['a variant without a price costs what the goods costs', oil, { id: 3, price: '' }, 'activity', 7800],
  ['no variant is sold at the promotion', oil, undefined, 'activity', 7800],
  ['a record without a price', { id: 1, good_price: '面议' }, undefined, 'regular', 0],
])('%s', (_what, goods, norm, offer, cents) => expect(unitCents(goods, norm, offer)).toBe(cents))

// 'regular' has no key of its own, so `seckillOf` gives undefined and `offerOf` falls back to
// 'regular'.
test('an offer survives the way through a page address', () => {
  for (const offer of ['regular', 'activity', 'flash'] as const) expect(offerOf(seckillOf(offer))).toBe(offer)
})

test('only what is not sold by the piece names its unit', () =>
  expect([{ good_price_unit: '元' }, { good_price_unit: '份' }, {}].map(perUnit)).toEqual(['', '/份', '']))

test('rows of a cart become lines in the order of the goods, at the price of the offer', () => {
  // Rows 8, 9 and 10 give no line: goods 99 isn't in the list, oil has no variant 3, and a
  // quantity of 0 orders nothing.
  const rows = [
    { id: 5, good_id: 23, norm_id: 2, good_num: '1', distribution_id: 7 },
    { id: 6, good_id: 23, norm_id: '1', good_num: 1 },
    { id: 7, good_id: '21', norm_id: '', good_num: 2 },
    { id: 8, good_id: 99, good_num: 4 },
    { id: 9, good_id: 23, norm_id: 3, good_num: 4 },
    { id: 10, good_id: 22, norm_id: null, good_num: 0 },
  ]
  const lines = orderLines([rice, beans, oil], rows, 'activity')
  expect(lines.map(({ cart_id, norm_name, cents, num }) => [cart_id, norm_name, cents, num])).toEqual([
    [7, '', 3990, 2],
    [5, '大袋', 20, 1],
    [6, '小袋', 10, 1],
  ])
  expect(lines[1]).toMatchObject({ id: 23, norm_id: '2', distribution_id: 7, good_price: 0.2 })
  // 0.1 and 0.2 are exact.
  expect(totalOf(lines.slice(1))).toBe('0.30')
})
