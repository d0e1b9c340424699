import { expect, test } from 'vitest'
import { describeCoupon, offeredVouchers, refuse, usableCoupons } from './coupons'

const shop = { id: 1, consume_status: 1, consume_type: 2, classify_one: 31 }
const drawn = { id: 1, consume_type: 2, consume_full_money: 50, consume_money: '20' }
const trade = { id: 2, consume_type: 31, consume_full_money: 100, consume_money: 30 }
const plain = { id: 3, red_packet_type: 1, coupon_title: '满 40 可用', discount: '5', full_money: '40' }
const here = { amount: '60', shop, city: '重庆市', isWinningPhone: true }

test.each([
  ['nothing typed', { amount: '' }, '请输入金额'],
  ['nothing typed for a set meal', { amount: '', coupon: { red_packet_type: 2 } }, undefined],
  ['nothing but zeros', { amount: '0.00' }, '请输入金额'],
  ['a card above the amount', { card: { coupon_money: 61 } }, '超过优惠券金额'],
  ['a card that pays it all', { card: { coupon_money: '60.00' } }, '订单金额需大于优惠券金额'],
  ['a smaller card', { card: { coupon_money: 20 } }, undefined],
  ['a drawn voucher', { coupon: drawn }, undefined],
  ['no place', { coupon: drawn, city: '' }, '请检查定位设置,重新扫码!'],
  ['another city', { coupon: drawn, city: '成都市' }, '请在重庆市内使用优惠券!'],
  ['another phone', { coupon: drawn, isWinningPhone: false }, '开奖手机与消费手机不一致'],
  ['too little for the voucher', { coupon: drawn, amount: '49.99' }, '未达到优惠条件'],
  ['another trade', { coupon: { ...trade, consume_type: 32 } }, '商家类型与优惠券不匹配'],
  ['too little for the trade voucher', { coupon: trade }, '未达到优惠条件'],
  ['too little for the coupon', { coupon: plain, amount: '39' }, '未达到优惠条件'],
])('%s', (_, change, text) => {
  expect(refuse({ ...here, ...change })).toBe(text)
})

test('a shop accepts its own kinds of voucher', () => {
  expect(usableCoupons([plain], [drawn, trade], shop)).toEqual([plain, drawn, trade])
  expect(usableCoupons([], [drawn, trade], { consume_type: 1, classify_one: 5 })).toEqual([])
  expect(offeredVouchers([plain, drawn, trade], shop)).toEqual([drawn])
  expect(offeredVouchers([drawn], { ...shop, consume_status: 0 })).toEqual([])
})

test('what remains to pay', () => {
  expect(describeCoupon(drawn, '12.5').rest).toBe('0')
  expect(describeCoupon(plain, '60.1')).toMatchObject({ label: '代金券', rest: '55.10', most: '5' })
  expect(describeCoupon({ red_packet_type: 2, discount: 10 }, '')).toMatchObject({ label: '套餐券', rest: '0.00' })
})
