/*
 * Checks the member discount, the limits on applying coupons and the conditions for stored-value
 * cards. Order amounts are passed in cents, but coupon and card values in yuan, which the discount
 * functions convert themselves. The exact messages matter, because they show which rule rejected
 * the input first.
 */
import { expect, test } from 'vitest'
import {
  findCardBalanceError,
  findApplyCouponError,
  findStoredCardError,
  getLineMemberDiscountInCents,
  type CouponKind,
} from './discounts'

/**
 * The high `cents` value keeps the line price above the discounts in most rows, so that only the
 * flash sale row reaches that limit.
 */
const line = { cents: 10_000, num: 1, norm_id: 0 as number | string, norm_name: '' }

// In the second row, 333 cents × 10% × 2 is 66.6, which rounds to 67. Rounding each unit first
// would give 66. In the last row, the discount of 1000 cents isn't below the line price of 100, so
// it is dropped entirely.
test.each([
  ['a tenth of the price', { good_price: 100, vip_scale: 90 }, 1000],
  ['an amount rounded to whole cents per line', { good_price: '3.33', vip_scale: '90', num: 2 }, 67],
  ['nothing on a variant', { good_price: 100, vip_scale: 90, norm_id: '21' }, 0],
  ['nothing on a product without a member price', { good_price: 100, vip_scale: '' }, 0],
  ['nothing on a flash sale price below the discount', { good_price: 100, vip_scale: 90, cents: 100 }, 0],
])('members save %s', (_what, fields, cents) =>
  expect(getLineMemberDiscountInCents({ ...line, ...fields })).toBe(cents),
)

/**
 * The value doubles as the id, so tapping a coupon with the same value as an applied one counts as
 * removing it.
 */
const createCoupons = (...amounts: number[]) => amounts.map((money) => ({ id: money, money }))
const tooHighError = '订单金额需大于提货券金额'

// Reaching the price is already too much: 30 + 70 fails for 100 yuan, and a member discount of 10
// lowers the limit to 90, so 95 fails as well.
test.each<[CouponKind, number, number[], number[], number, number, string | undefined]>([
  // Kind and value of the tapped coupon, applied pickup cards, applied group coupons, order total, member discount,
  // expected error
  ['pickupCards', 40, [30], [], 100, 0, undefined],
  ['pickupCards', 70, [30], [], 100, 0, tooHighError],
  ['pickupCards', 95, [], [], 100, 0, undefined],
  ['pickupCards', 95, [], [], 100, 10, tooHighError],
  ['pickupCards', 5, [30, 40], [], 100, 0, '只能选择两张券'],
  ['pickupCards', 40, [30, 40], [], 100, 0, undefined],
  ['pickupCards', 5, [], [10], 100, 0, '不能同时选择两张类型券'],
  ['groupCoupons', 5, [10], [], 100, 0, '不能同时选择两张类型券'],
  ['groupCoupons', 50, [], [], 50, 0, tooHighError],
  ['groupCoupons', 49.99, [], [], 50, 0, undefined],
  ['groupCoupons', 5, [], [10], 50, 0, '只能选择一张团团券'],
  ['groupCoupons', 10, [], [10], 50, 0, undefined],
])(
  '%s: checks a coupon for %d yuan if %j and %j are applied to an order for %d yuan',
  (kind, money, cardValues, couponValues, total, memberDiscount, error) => {
    const applied = { pickupCards: createCoupons(...cardValues), groupCoupons: createCoupons(...couponValues) }
    const amounts = { totalInCents: total * 100, memberDiscountInCents: memberDiscount * 100 }
    expect(findApplyCouponError(kind, { id: money, money }, applied, amounts)).toBe(error)
  },
)

test('stored-value cards have to pay the whole order, up to 10,000 yuan', () => {
  // Exactly 1,000,000 cents is still accepted; one cent more is rejected.
  const amounts = { totalInCents: 1_000_000, memberDiscountInCents: 0 }
  const noCoupons = { pickupCards: [], groupCoupons: [] }
  expect(findStoredCardError(noCoupons, amounts)).toBeUndefined()
  const error = findStoredCardError(noCoupons, { ...amounts, totalInCents: 1_000_001 })
  expect(error).toBe('支付金额大于1万,请使用其他支付方式')
  const withGroupCoupon = { ...noCoupons, groupCoupons: createCoupons(1) }
  expect(findStoredCardError(withGroupCoupon, amounts)).toBe('不能同时使用团团券和臻享卡支付')
  const withPickupCard = { ...noCoupons, pickupCards: createCoupons(1) }
  expect(findStoredCardError(withPickupCard, amounts)).toBe('不能同时使用提货券和臻享卡支付')

  // The amount due is 9000 − 1000 = 8000 cents. Cards worth 70 yuan fall short, while 80 yuan
  // covers it exactly.
  const smallOrder = { totalInCents: 9000, memberDiscountInCents: 1000 }
  expect(findCardBalanceError([], smallOrder)).toBe('请选择卡')
  expect(findCardBalanceError(createCoupons(30, 40), smallOrder)).toBe('卡余额不足')
  expect(findCardBalanceError(createCoupons(30, 50), smallOrder)).toBeUndefined()
})
