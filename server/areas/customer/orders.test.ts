/*
 * Drives orders through the API and checks how their status changes as simulated time passes. Each
 * test logs in, pays to create an order, and then uses the returned ID to read or change it. The
 * tables are reset before each test, and the real clock comes back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getNotices } from '../../data/notices.ts'
import { resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

beforeEach(resetTables)
afterEach(() => void vi.useRealTimers())

test('ships the orders of a shop without an owner, and accepts returns for it', async () => {
  const token = await logIn('13800000001')
  const goods_message = [{ id: 2006, norm_id: '', num: 1, money: '9.90' }]
  const order = { type: 1, order_type: 1, shop_id: 36948, merchant_id: 36948, address_id: 1, money: '9.90' }
  const { order_id } = (await callApi('/standin/pay', { ...order, goods_message }, token)).data
  const loadStatus = async (id: number) => (await callApi('/api/order/getOrderDetail', { id }, token)).data[0].status
  expect(await loadStatus(order_id)).toBe(2)
  // The user bought this order from the same shop on the day before.
  expect((await callApi('/api/order/OrderEditor', { id: 5005, status: 6, reason: '压坏了' }, token)).code).toBe(1)
  expect(await loadStatus(5005)).toBe(6)

  // Unattended orders wait two minutes, so 181 seconds is enough. Only `Date` is faked, so real
  // timers keep working.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 181_000 })
  // The notices are read directly from the data, so this request must be what ships the order.
  await callApi('/api/UserNew/getNewsType', { uid: 101 })
  expect(getNotices(101, 1)[0]?.url).toContain(`id=${order_id}`)
  expect([await loadStatus(order_id), await loadStatus(5005)]).toEqual([3, 8])
})

test('lets a shop ship an order after it has refused to take back the unshipped order', async () => {
  const [buyer, shop] = [await logIn('13800000001'), await logIn('13800000002')]
  const goods_message = [{ id: 2103, norm_id: '', num: 1, money: '12.50' }]
  const order = { type: 1, order_type: 1, shop_id: 11, merchant_id: 11, address_id: 1, money: '12.50', goods_message }
  const { order_id: id } = (await callApi('/standin/pay', order, buyer)).data
  const changeStatus = async (status: number, token: string) =>
    (await callApi('/api/order/OrderEditor', { id, status, reason: '不要了' }, token)).code
  // Returns are refused on the day of the order, so move on by one day.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 })
  // The order was still unshipped when the return was requested, so refusal (9) sets it back to
  // paid, which shipping (3) requires.
  expect([await changeStatus(6, buyer), await changeStatus(9, shop), await changeStatus(3, shop)]).toEqual([1, 1, 1])
})
