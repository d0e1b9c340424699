/*
 * Runs freight orders through the API as drivers and shippers: taking and losing an order,
 * cancelling after a price change, and publishing. The tests share the server's stored orders, so
 * each starts from a reset.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getNotices } from '../../data/notices.ts'
import { callApi, logIn } from '../../testing.ts'

beforeEach(() => callApi('/standin/reset'))
afterEach(() => void vi.useRealTimers())

async function findInOrderHall(id: number) {
  // Reading the hall also updates all order statuses, so this lookup can itself withdraw an
  // overdue order. It sees the first page only.
  const { data } = await callApi('/api/door/zizhuOrderListForPay', { status: -1, page: 1 })
  return data.find((order: { id: number }) => order.id === id)
}
const isInOrderHall = async (id: number) => Boolean(await findInOrderHall(id))

test("takes an order away from a driver who doesn't pay the service fee within half an hour", async () => {
  const driver = await logIn('13800000004')
  const reply = await callApi('/api/door/sjJiedan', { id: 7102 }, driver)
  const fee = { orderid: reply.data.orderId }
  expect([reply.code, await isInOrderHall(7102)]).toEqual([1, false])
  expect((await callApi('/api/newBornPay/doPayTwo', fee, driver)).code).toBe(1)

  // 1,801 seconds is just past the 1,800-second deadline. Only `Date` is faked, so real timers
  // keep running for the requests.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1_801_000 })
  // The driver still has the payment page open, and no request has updated the orders yet.
  expect((await callApi('/api/newBornPay/doPayTwo', fee, driver)).code).toBe(0)
  expect(await isInOrderHall(7102)).toBe(true)
  // The hall request above created this notice, so this check must come after it.
  expect(getNotices(102, 1)[0]!.title).toContain('重新等人接')
})

test('offers an order at the latest freight charge after its driver has cancelled', async () => {
  const [driver, shipper] = [await logIn('13800000004'), await logIn('13800000002')]
  await callApi('/api/door/upOrderInfoFromMer', { id: 7105, shiji_postage: '560', jishufei: '28' }, shipper)
  await callApi('/api/newBornPay/selfOrderRefund', { id: 7105 }, driver)
  // Cancelling copies the agreed charge into `postage`, so 560 shows up as 560.00.
  expect(await findInOrderHall(7105)).toMatchObject({ postage: '560.00', jishufei: '28.00' })
})

test('refuses to publish an order without goods, addresses, loading time or a valid price', async () => {
  const shipper = await logIn('13800000002')
  const publish = (fields: object) => callApi('/api/door/upSelfOrderData', { ...fields }, shipper)
  const addresses = { send_address: '桑溪镇槐树街 12 号', get_user_address: '青禾县人民路 86 号' }
  // The labels follow the order of the required fields: loading time, then freight charge.
  expect((await publish({ ...addresses, goods_name: '红芸豆' })).msg).toBe('还没有填写装货时间、运费')
  const orderWithoutPrice = { ...addresses, goods_name: '红芸豆', fahuo_timea: '2026-12-28 09:00' }
  // This price isn't empty, so it passes the missing-field check and is refused by the amount
  // check.
  expect((await publish({ ...orderWithoutPrice, postage: '面议' })).code).toBe(0)
  expect((await publish({ ...orderWithoutPrice, postage: '260' })).code).toBe(1)
})
