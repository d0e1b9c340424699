/*
 * Feeds `useProductCoupon` a mocked server reply, waits until it has loaded and checks which
 * coupon an order could use.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useProductCoupon } from './useProductCoupon'

vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforePayment: () => {},
  onBeforeSubmit: vi.fn(),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

/**
 * In whole seconds like `over_time`, which the composable multiplies by 1000 before comparing it
 * with the clock.
 */
const now = Math.floor(Date.now() / 1000)
const goods = { single_money: '8', single_coupon: 1 }

test.each([
  [
    'can be used after claiming it',
    { goods, coupon: 1, detail: { id: 4, over_time: now + 60 } },
    { id: 4, money: '8' },
  ],
  ['can’t be used after it has expired', { goods, coupon: 1, detail: { id: 4, over_time: now - 1 } }, undefined],
  ['can’t be used before claiming it', { goods, coupon: 0, detail: null }, undefined],
  ['can’t be used if the product has none', null, undefined],
])('a product coupon %s', async (_name, data, usableCoupon) => {
  // Must come before the composable is created, because its loader calls this method.
  vi.spyOn(api.third_goods, 'handleGetGoodsCoupon').mockResolvedValue({ code: 1, msg: '', data } as never)
  const coupon = useProductCoupon({ third_id: '7', type: '1' })
  // The reply arrives asynchronously. With coupon data, `isAvailable` becomes true only after
  // loading, so the next check sees the loaded coupon.
  await vi.waitFor(() => expect(coupon.isAvailable).toBe(Boolean(data)))
  expect(coupon.findUsableCoupon()).toEqual(usableCoupon)
})
