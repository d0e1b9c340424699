/*
 * Checks the mall's price arithmetic from a goods in a list, through the offer for one buyer, to
 * order lines and their totals. Amounts are whole cents inside the calculation and become decimal
 * strings where they are shown or put on a line. Small builders supply a base record, and the
 * table rows add the fields that decide a case.
 */
import { expect, test } from 'vitest'
import { mallLine, mallOffer, mallSums, showMallGoods } from './goods'
import type { MallGoodsDetail, MallGoodsLine } from '@/records/mall'

/**
 * `more` is spread last so that a case can replace the type, which decides whether `third_id` or
 * `id` is shown.
 */
const rowOf = (record: object, more: object = {}) => ({ id: 7, type: 2, api_data: JSON.stringify(record), ...more })

// Resale adds the margin to the agreement price: 1000 cents plus 20 percent is 1200, shown as
// 12.00. In `sell_num` the total comes first, so 200#50 is 25 percent, and a total of 0 gives 0
// without dividing.
test.each([
  ['two decimals', rowOf({ guide_price: 1990, market_price: 2500 }), [false], { price: '19.90', former: '25.00' }],
  ['one decimal', rowOf({ guide_price: 1999, market_price: 2999 }), [false, 1], { price: '20.0', former: '30.0' }],
  ['resale', rowOf({ guide_price: 1990, agreement_price: 1000 }, { profit: 20 }), [true], { price: '12.00' }],
  ['a supplier’s goods', rowOf({}, { type: 1, third_id: 99 }), [false], { id: 99, former: '' }],
  ['part of an offer sold', rowOf({}, { sell_num: '200#50' }), [false], { percent: 25 }],
  ['an offer of nothing', rowOf({}, { sell_num: '0#3' }), [false], { percent: 0 }],
  ['a broken record', { id: 7, api_data: '{"cover', thirdGoods: null }, [false], { id: 7, price: '0.00', sold: 0 }],
] as const)('lists show a goods: %s', (_name, row, [resale, decimals]: readonly [boolean, (1 | 2)?], shown) => {
  // Rows without `decimals` pass undefined, so the default of two decimals applies.
  expect(showMallGoods(row, resale, decimals)).toMatchObject(shown)
})

const goods = (thirdGoods: MallGoodsDetail['thirdGoods'], more: MallGoodsDetail = {}): MallGoodsDetail => ({
  id: 7,
  title: '保温壶',
  cover: 'pot.jpg',
  stock: 30,
  guide_price: 5000,
  agreement_price: 4000,
  transport: 6,
  thirdGoods: { merchant_id: 0 as never, ...thirdGoods },
  ...more,
})
const member = { resale: false, membership: { lv: 2 } }
const guest = { resale: false, membership: { lv: 0 } }
const reseller = { resale: true, membership: { lv: 2 } }
const one = { id: 7, type: 2, num: 1 }
/**
 * Of 5000 cents, paying 90 percent takes off 500 and the coupon another 500: a member ends at
 * 4000, a guest at 4500. The margin counts only for resale, where 4000 becomes 4400.
 */
const both = { lv_discount: 90, coupon_limit: '5', profit: 10 }

const memberLine = { member_price: '5.00', member_discount: 90, coupon: 5 }
test.each([
  ['a member', both, member, { lowered: true, reduction: 500, memberPrice: 4000 }, memberLine],
  ['a guest', both, guest, { lowered: true, reduction: 500, memberPrice: 4500 }, { coupon: 5 }],
  ['a guest, only a member price', { lv_discount: 90 }, guest, { lowered: false, reduction: 500 }, {}],
  ['no member price', { lv_discount: 100 }, member, { lowered: false, reduction: 0 }, {}],
  ['nothing known', null, member, { lowered: false, memberPrice: 5000 }, {}],
  ['a reseller', both, reseller, { price: 4400, lowered: false, reduction: 0, allowance: 0 }, { is_sell: 1 }],
])('what comes off for %s', (_name, terms, buyer, offer, onTheLine) => {
  expect(mallOffer(goods(terms), buyer)).toMatchObject(offer)
  const { member_price, member_discount, coupon, is_sell, price } = mallLine(goods(terms), buyer, one)
  // `toEqual` ignores undefined keys, so `{}` means that none of these four fields was set.
  expect({ member_price, member_discount, coupon, is_sell }).toEqual(onTheLine)
  // The line keeps the price before deductions, which travel in their own fields.
  expect(price).toBe(buyer.resale ? '44.00' : '50.00')
})

test('a line takes what it can from the chosen option, and the rest from the goods', () => {
  const option = { id: 'b2', spec_value_names: '大号', image: '', stock: 3, guide_price: 1000 }
  const coupon = { id: 4, money: 8 }
  expect(mallLine(goods({ lv_discount: 95 }), member, { id: '99', type: '1', num: 2, option, coupon })).toEqual({
    sku: 'b2',
    num: 2,
    cover: '',
    sku_name: '大号',
    title: '保温壶',
    max: 3,
    price: '10.00',
    goods_id: '99',
    type: '1',
    transport: '',
    merchant_id: null,
    member_price: '0.50',
    member_discount: 95,
    single_coupon: 4,
    single_coupon_money: 8,
  })
  expect(mallLine(goods(null), guest, one)).toMatchObject({
    sku: '',
    cover: 'pot.jpg',
    sku_name: '保温壶',
    max: 30,
    transport: 6,
  })
})

test('an order adds up its lines', () => {
  const line = (more: Partial<MallGoodsLine>) => ({ num: 1, transport: '', ...more }) as MallGoodsLine
  const lines = [
    line({ price: '10.10', num: 3, member_price: '0.51', member_discount: 95, coupon: 0.5 }),
    line({ price: '19.90', num: 2, transport: '6.5' }),
  ]
  // The saving is rounded once per line, after multiplying by the number: 5 percent of 3030 is
  // 151.5, so 152. Three times the rounded `member_price` would be 153.
  expect(mallSums(lines)).toEqual({ goods: 7010, saving: 152, freight: 1300, allowance: 150 })
})
