/*
 * Covers the fallback position of `near`, the splitting of shop tags and picture lists, and the
 * page that `buy` opens. `push` is mocked, so navigation is only recorded.
 */
import { expect, test, vi } from 'vitest'
import { splitCommaImages, getShopTags } from '@/actions/shops'
import { buy } from './explore'
import { near } from './near'

const { push } = vi.hoisted(() => ({ push: vi.fn() }))
vi.mock('@/runtime', () => ({ push, back: vi.fn() }))

// Each coordinate falls back on its own, and 0 counts as missing like an empty string: the last
// row keeps longitude 106.55 but gets the default latitude.
test.each([
  [{}, 29.35, 106.33],
  [{ latitude: 0, longitude: 0 }, 29.35, 106.33],
  [{ latitude: '' as const, longitude: 106.55 }, 29.35, 106.55],
])('shops near %o', (place, latitude, longitude) => expect(near(place)).toEqual({ latitude, longitude }))

test('tags and pictures without the empty pieces between them', () => {
  expect(getShopTags({ merchant_label: '现做//送到家/' })).toEqual(['现做', '送到家'])
  expect(getShopTags({ merchant_label: '' })).toEqual([])
  expect(splitCommaImages('/a.jpg,,/b.jpg')).toEqual(['/a.jpg', '/b.jpg'])
})

test('what an explored shop recommends: a goods opens, a coupon is ordered', () => {
  void buy({ status: 1, goods_id: 5 }, 7)
  void buy({ status: 2, goods_id: 5, good: { price: 9.9 } }, 7)
  expect(push.mock.calls).toEqual([
    ['pages/merchant/commodity/commodity', { id: 5 }],
    ['pages/merchant/place_order/place_order', { id: 7, totalMoney: 9.9, coupon_id: 5 }],
  ])
})
