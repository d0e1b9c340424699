/*
 * Turns variations of one shared draft into order fields or a refusal message, and derives
 * delivery modes from an order's kind and a shop's digits.
 */
import { expect, test } from 'vitest'
import { OrderKind } from '@/records/orderKind'
import { deliveryModes, kindOf, orderOf, type Draft } from './request'

const plain = { id: 2103, norm_id: 0, norm_name: '', num: 2, cents: 1250 }
const sized = { id: 2101, norm_id: '21012', norm_name: '10 公斤', num: 1, cents: 8600 }
const draft: Draft = {
  order_type: OrderKind.goods,
  mode: '1',
  lines: [plain, sized],
  offer: 'regular',
  reduced: 11_100,
  address_id: 1,
}

test('goods go out at the price that was shown; a flash sale has its coupons taken off', () => {
  const goods_message = [
    { id: 2103, norm_id: '', num: 2, money: '12.50' },
    { id: 2101, norm_id: '21012', num: 1, money: '86.00' },
  ]
  const order = { order_type: 1, address_id: 1, goods_message, canteen_time: '' }
  expect(orderOf(draft)).toEqual(order)
  // Who fetches it leaves his address all the same.
  expect(orderOf({ ...draft, mode: '2' })).toEqual(order)

  // In a flash sale `reduced` replaces the unit price, so 790 becomes 7.90 and the 990 in `cents`
  // goes unused.
  const flash = orderOf({ ...draft, offer: 'flash', reduced: 790, lines: [{ ...plain, num: 1, cents: 990 }] })
  expect(flash).toMatchObject({ goods_message: [{ money: '7.90', num: 1 }] })
})

test('a coupon is ordered alone', () =>
  expect(orderOf({ ...draft, order_type: OrderKind.coupon, coupon_id: '731' })).toEqual({
    order_type: 3,
    coupon_id: '731',
  }))

// The hour must be 11 or 12, so 12:59 passes and 13:00 doesn't. An empty booking gives an invalid
// date, whose hour is NaN and matches neither.
test.each([
  ['', false],
  ['2026-03-05 10:59', false],
  ['2026-03-05 11:00', true],
  ['2026-03-05 12:59', true],
  ['2026-03-05 13:00', false],
])('a canteen booked for "%s"', (booked, taken) => {
  const order = orderOf({ ...draft, order_type: OrderKind.meal, booked })
  if (!taken) return expect(order).toBe('预约时间请选择在11~12点之间')
  // This form and the slashed one in `orderOf` are both read as local time, so the seconds agree
  // in any time zone.
  const canteen_time = String(new Date(booked.replace(' ', 'T')).getTime() / 1000)
  return expect(order).toMatchObject({ order_type: 6, canteen_time, address_id: 1 })
})

test('only a meal that is delivered has an address', () => {
  // The booking has to be valid here, because the hour is checked before the address.
  const meal: Draft = { ...draft, order_type: OrderKind.meal, booked: '2026-03-05 11:30' }
  expect(orderOf({ ...meal, mode: '2' })).not.toHaveProperty('address_id')
  expect(orderOf({ ...meal, address_id: undefined })).toBe('请添加配送地址')
})

// Digits keep the shop's order, and text without a 1 or 2 falls back to 邮寄. Meals and coupons
// ignore the digits, and a coupon id wins over 344.
test.each([
  [{}, undefined, ['邮寄']],
  [{}, '21', ['到店', '邮寄']],
  [{}, 2, ['到店']],
  [{}, '很多', ['邮寄']],
  [{ classify_two: '344' }, '2', ['配送', '到店']],
  [{ classify_two: '344', coupon_id: '7' }, '1', ['到店']],
])('an order of %j at a shop that says %s', (query, digits, names) =>
  expect(deliveryModes(kindOf(query), digits).map(([, name]) => name)).toEqual(names),
)
