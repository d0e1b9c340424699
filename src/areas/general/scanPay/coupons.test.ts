/*
 * Checks the rules for paying a merchant with coupons, vouchers and pickup cards. The fixtures
 * form a payment that is valid by itself, and each table row overrides a few fields to trigger one
 * outcome of `findPaymentError`. The other tests cover which vouchers a shop accepts and how the
 * amount due is calculated.
 */
import { expect, test } from 'vitest'
import { describeCoupon, findPaymentError, getSuggestedLotteryVouchers, getUsableCoupons } from './coupons'

/**
 * Accepts both vouchers below: type 2 allows lottery vouchers, and category 31 equals the
 * `consume_type` of `categoryVoucher`.
 */
const shop = { id: 1, consume_status: 1, consume_type: 2, classify_one: 31 }
const lotteryVoucher = { id: 1, consume_type: 2, consume_full_money: 50, consume_money: '20' }
/**
 * The minimum of 100 is above the default amount of 60, so this voucher fails without a changed
 * amount.
 */
const categoryVoucher = { id: 2, consume_type: 31, consume_full_money: 100, consume_money: 30 }
const coupon = { id: 3, red_packet_type: 1, coupon_title: '满 40 可用', discount: '5', full_money: '40' }
const validPayment = { amount: '60', shop, city: '重庆市', isWinningPhone: true }

// The coupon takes 5 off 60, which leaves 55. A card worth 55 is therefore refused, while one
// worth 54.99 still leaves a cent to pay.
test.each([
  ['no amount', { amount: '' }, '请输入金额'],
  ['no amount for a set meal', { amount: '', coupon: { red_packet_type: 2 } }, undefined],
  ['an amount of zero', { amount: '0.00' }, '请输入金额'],
  ['a pickup card worth more than the amount', { card: { coupon_money: 61 } }, '超过优惠券金额'],
  ['a pickup card worth the whole amount', { card: { coupon_money: '60.00' } }, '订单金额需大于优惠券金额'],
  ['a pickup card worth less than the amount', { card: { coupon_money: 20 } }, undefined],
  [
    'a pickup card worth the whole amount after a coupon',
    { card: { coupon_money: 55 }, coupon },
    '用券后的金额需大于卡的金额',
  ],
  ['a pickup card worth less than the amount after a coupon', { card: { coupon_money: 54.99 }, coupon }, undefined],
  ['a lottery voucher', { coupon: lotteryVoucher }, undefined],
  ['a lottery voucher without a location', { coupon: lotteryVoucher, city: '' }, '请检查定位设置,重新扫码!'],
  ['a lottery voucher in another city', { coupon: lotteryVoucher, city: '成都市' }, '请在重庆市内使用优惠券!'],
  ['a lottery voucher on another phone', { coupon: lotteryVoucher, isWinningPhone: false }, '开奖手机与消费手机不一致'],
  ['less than the minimum of a lottery voucher', { coupon: lotteryVoucher, amount: '49.99' }, '未达到优惠条件'],
  ['a voucher for another category', { coupon: { ...categoryVoucher, consume_type: 32 } }, '商家类型与优惠券不匹配'],
  ['less than the minimum of a category voucher', { coupon: categoryVoucher }, '未达到优惠条件'],
  ['less than the minimum of a coupon', { coupon, amount: '39' }, '未达到优惠条件'],
])('checks a payment with %s', (_, changes, errorMessage) => {
  // `changes` is spread last so that its fields win.
  expect(findPaymentError({ ...validPayment, ...changes })).toBe(errorMessage)
})

test('offers only vouchers that the shop accepts', () => {
  const vouchers = [lotteryVoucher, categoryVoucher]
  expect(getUsableCoupons([coupon], vouchers, shop)).toEqual([coupon, lotteryVoucher, categoryVoucher])
  // Type 1 rules out the lottery voucher, and category 5 doesn't match 31.
  expect(getUsableCoupons([], vouchers, { consume_type: 1, classify_one: 5 })).toEqual([])
  expect(getSuggestedLotteryVouchers([coupon, lotteryVoucher, categoryVoucher], shop)).toEqual([lotteryVoucher])
  // `consume_status` turns off the suggestions only; `getUsableCoupons` doesn't read it.
  expect(getSuggestedLotteryVouchers([lotteryVoucher], { ...shop, consume_status: 0 })).toEqual([])
})

test('calculates the amount due after the discount', () => {
  // 12.5 minus 20 would be negative, so the result is a plain "0". The voucher's minimum isn't
  // checked here.
  expect(describeCoupon(lotteryVoucher, '12.5').amountDue).toBe('0')
  // Calculated in cents: 6010 − 500 = 5510, shown with two decimals.
  expect(describeCoupon(coupon, '60.1')).toMatchObject({ label: '代金券', amountDue: '55.10', discount: '5' })
  // A set meal leaves nothing to pay, even without an amount.
  expect(describeCoupon({ red_packet_type: 2, discount: 10 }, '')).toMatchObject({
    label: '套餐券',
    amountDue: '0.00',
  })
})
