/*
 * Checks prices and savings to the cent, and the cases that have no member price.
 */
import { expect, test } from 'vitest'
import { getMemberPrice } from './products'

// 26.8 yuan at 88.8 percent saves 2680 × 11.2 / 100 = 300.16 cents, rounded to 300, which leaves
// 2380 cents.
test.each([
  [
    { good_price: 100, vip_scale: 90 },
    { price: '90.00', saving: '10.00' },
  ],
  [
    { good_price: '26.8', vip_scale: '88.8' },
    { price: '23.80', saving: '3.00' },
  ],
  [{ good_price: 100 }, undefined],
  [{ good_price: 100, vip_scale: 100 }, undefined],
  [{ good_price: 100, vip_scale: 0 }, undefined],
  [{ good_price: 100, vip_scale: 90, goodNorm: [{ id: 1 }] }, undefined],
  [{ good_price: 100, vip_scale: 90, norm: [{ id: 1 }] }, undefined],
  [
    { good_price: 100, vip_scale: 90, goodNorm: [], norm: null },
    { price: '90.00', saving: '10.00' },
  ],
])('calculates the member price of %o', (product, expected) => expect(getMemberPrice(product)).toEqual(expected))
