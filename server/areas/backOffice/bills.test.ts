import { beforeEach, expect, test } from 'vitest'
import { callApi, logIn } from '../../testing.ts'

beforeEach(() => callApi('/standin/reset'))

const lists = {
  every: { order_type: 0, is_coupon: 0 },
  inTheApp: { order_type: '12,13', is_coupon: '0,1' },
  outside: { order_type: 2, is_coupon: 0 },
}

test('what is paid by the shop’s code stands among its bills at once, and nobody else sees it', async () => {
  const [owner, buyer] = [await logIn('13800000002'), await logIn('13800000001')]
  const bills = async (list: keyof typeof lists, token = owner) =>
    (await callApi('/api/order/getAllOrder', { page: 1, merchant_message_id: 11, ...lists[list] }, token)).data
  const before = [await bills('every'), await bills('inTheApp'), await bills('outside')]

  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '60', user_coupon_id: 751 }, buyer)
  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '8' })
  const after = [await bills('every'), await bills('inTheApp'), await bills('outside')]
  expect(after.map(({ count }, index) => count - before[index]!.count)).toEqual([2, 1, 1])
  expect(after[0]!.today_money - before[0]!.today_money).toBeCloseTo(68)

  const paid = after[1]!.order[0]
  expect(paid).toMatchObject({ is_coupon: 1, order_price: '50.00', subsidy: '10.00' })
  const voucher = { total_price: '60.00', consume_number: expect.stringMatching(/^CQ/) }
  expect((await callApi('/api/order/orderDetail', { id: paid.id }, owner)).data).toMatchObject(voucher)
  expect((await callApi('/api/merchant/couponDetail', { id: paid.id }, owner)).data).toMatchObject(voucher)

  expect(await bills('every', buyer)).toBeNull()
  expect((await callApi('/api/order/orderDetail', { id: paid.id }, await logIn('13800000009'))).code).toBe(0)
})

test('what was paid with a voucher and a card has one sum, wherever it stands', async () => {
  const [owner, buyer] = [await logIn('13800000002'), await logIn('13800000001')]
  const used = { user_coupon_id: 751, user_third_coupon_id: 781 }
  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '60', ...used }, buyer)
  const asked = { page: 1, merchant_message_id: 11, ...lists.inTheApp }
  const row = (await callApi('/api/order/getAllOrder', asked, owner)).data.order[0]
  const bill = (await callApi('/api/order/orderDetail', { id: row.id }, owner)).data
  const collection = (await callApi('/api/merchant/couponDetail', { id: row.id }, owner)).data
  expect(row).toMatchObject({ order_price: '50.00', subsidy: '10.00' })
  expect(bill).toMatchObject({ total_price: '60.00', thirdCouponInfo: { coupon_money: '20.00' } })
  expect(collection).toMatchObject({ total_price: '60.00', now_money: '50.00', subsidy: '10.00' })
})
