/*
 * Mounts the coupon card with minimal props and checks the text and classes that it renders.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import CouponToRedeem from './CouponToRedeem.vue'

test.each([
  [0, '待核销', 'wait'],
  ['0', '待核销', 'wait'],
  ['1', '已核销', 'off'],
])('shows the status %j of a coupon as %s, in the colour of this status', (status, label, colour) => {
  const tag = mount(CouponToRedeem, { props: { customerCoupon: { status } } }).get('.lm-tag')
  // The array comparison is strict about order and number, so an additional class on the tag fails
  // the test too.
  expect([tag.text(), ...tag.classes()]).toEqual([label, 'lm-tag', colour])
})

test('shows the amount that the shop has to deduct, not the price that the customer has paid for the coupon', () => {
  // Price and discount differ, so showing the wrong one can't pass.
  const coupon = { red_packet_type: 1, price: '4.50', discount: 6 }
  const card = mount(CouponToRedeem, { props: { customerCoupon: { status: 0, coupon } } })
  expect(card.text()).toContain('抵¥6.00')
})
