/*
 * Checks how coordinates fall back to defaults, how stored strings become lists, and which page a
 * recommendation opens. Only the navigation check needs a mock: `push` records each page and its
 * parameters.
 */
import { expect, test, vi } from 'vitest'
import { splitCommaSeparatedImages, getShopTags } from '@/actions/shops'
import { openProductPageOrCouponOrderForm } from './featuredShop'
import { getUserCoordinatesOrDefault } from './userLocation'

/**
 * Vitest moves `vi.mock` above the imports, so `push` has to be created with `vi.hoisted` to exist
 * when the mock factory uses it.
 */
const { push } = vi.hoisted(() => ({ push: vi.fn() }))
vi.mock('@/runtime', () => ({ push, back: vi.fn() }))

// Each coordinate falls back separately: the last row replaces the empty latitude but keeps
// 106.55. Zero counts as missing too.
test.each([
  [{}, 29.35, 106.33],
  [{ latitude: 0, longitude: 0 }, 29.35, 106.33],
  [{ latitude: '' as const, longitude: 106.55 }, 29.35, 106.55],
])('replaces missing coordinates in %o with those of the region', (coordinates, latitude, longitude) =>
  expect(getUserCoordinatesOrDefault(coordinates)).toEqual({ latitude, longitude }),
)

test('ignores empty values when splitting shop tags and picture paths', () => {
  expect(getShopTags({ merchant_label: '现做//送到家/' })).toEqual(['现做', '送到家'])
  expect(getShopTags({ merchant_label: '' })).toEqual([])
  expect(splitCommaSeparatedImages('/a.jpg,,/b.jpg')).toEqual(['/a.jpg', '/b.jpg'])
})

test('opens the product page for a recommended product and the order form for a recommended coupon', () => {
  void openProductPageOrCouponOrderForm({ status: 1, goods_id: 5 }, 7)
  void openProductPageOrCouponOrderForm({ status: 2, goods_id: 5, good: { price: 9.9 } }, 7)
  expect(push.mock.calls).toEqual([
    ['pages/merchant/commodity/commodity', { id: 5 }],
    ['pages/merchant/place_order/place_order', { id: 7, totalMoney: 9.9, coupon_id: 5 }],
  ])
})
