/*
 * Checks which coupon an order receives from `useSingleCoupon`, with the coupon request and the
 * runtime hooks replaced by mocks.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useSingleCoupon } from './singleCoupon'

vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforeSubmit: vi.fn(),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

const now = Math.floor(Date.now() / 1000)
const goods = { single_money: '8', single_coupon: 1 }

// A claimed coupon counts only while `over_time`, in Unix seconds, lies ahead. Its ID comes from
// `detail`, its amount from `goods.single_money`.
test.each([
  ['held', { goods, coupon: 1, detail: { id: 4, over_time: now + 60 } }, { id: 4, money: '8' }],
  ['held, but over', { goods, coupon: 1, detail: { id: 4, over_time: now - 1 } }, undefined],
  ['still to be claimed', { goods, coupon: 0, detail: null }, undefined],
  ['not there', null, undefined],
])('an order takes a coupon for its goods while it holds: %s', async (_name, data, taken) => {
  vi.spyOn(api.third_goods, 'handleGetGoodsCoupon').mockResolvedValue({ code: 1, msg: '', data } as never)
  const coupon = useSingleCoupon({ third_id: '7', type: '1' })
  // The mocked reply resolves asynchronously, so `offered` has to match it before `forOrder` is
  // read.
  await vi.waitFor(() => expect(coupon.offered).toBe(Boolean(data)))
  expect(coupon.forOrder()).toEqual(taken)
})
