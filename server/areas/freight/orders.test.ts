import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callApi, logIn } from '../../testing.ts'
import { getNotices } from '../../data/notices.ts'

beforeEach(() => callApi('/standin/reset'))
afterEach(() => void vi.useRealTimers())

const hall = async () => (await callApi('/api/door/zizhuOrderListForPay', { status: -1, page: 1 })).data
const inHall = async (id: number) => (await hall()).some((one: { id: number }) => one.id === id)

test('who takes an order and lets his half hour pass loses it, and can pay for it no more', async () => {
  const driver = await logIn('13800000004')
  const taken = await callApi('/api/door/sjJiedan', { id: 7102 }, driver)
  const fee = { orderid: taken.data.orderId }
  expect([taken.code, await inHall(7102)]).toEqual([1, false])
  expect((await callApi('/api/newBornPay/doPayTwo', fee, driver)).code).toBe(1)

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1_801_000 })
  // Still on his page with the cashier, before anybody has looked at the orders.
  expect((await callApi('/api/newBornPay/doPayTwo', fee, driver)).code).toBe(0)
  expect(await inHall(7102)).toBe(true)
  expect(getNotices(102, 1)[0]!.title).toContain('重新等人接')
})

test('an order names the goods, both places, the time and the price before drivers see it', async () => {
  const shipper = await logIn('13800000002')
  const publish = (fields: object) => callApi('/api/door/upSelfOrderData', { ...fields }, shipper)
  const places = { send_address: '桑溪镇槐树街 12 号', get_user_address: '青禾县人民路 86 号' }
  expect((await publish({ ...places, goods_name: '红芸豆' })).msg).toBe('还没有填写装货时间、运费')
  const whole = { ...places, goods_name: '红芸豆', fahuo_timea: '2026-12-28 09:00' }
  expect((await publish({ ...whole, postage: '面议' })).code).toBe(0)
  expect((await publish({ ...whole, postage: '260' })).code).toBe(1)
})
