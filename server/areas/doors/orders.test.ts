import { beforeEach, expect, test } from 'vitest'
import { DoorState } from '../../../src/records/doorState.ts'
import { callApi, logIn } from '../../testing.ts'
import { deals } from './orders.ts'

beforeEach(() => callApi('/standin/reset'))

test('a factory keeps nothing of an order that was refunded, and the buyer finds it where he has asked', async () => {
  const [buyer, manager] = [await logIn('13800000002'), await logIn('13800000021')]
  const shop = { merchant_message_id: 3446 }
  const today = async () => (await callApi('/api/door/bossMerchantInfo', shop, manager)).data.todayAllDeposit
  const printed = async () => (await callApi('/api/door/merchantPrintLog', { type: 1 }, manager)).data.depositMoney
  const asked = async () =>
    (await callApi('/api/door/myOrder', { ...shop, status: 7 }, buyer)).data.map(
      ({ status }: { status: number }) => status,
    )

  const order = deals.find(({ id }) => id === 91017)!
  order.status = DoorState.sent
  const before = [await today(), await printed()]
  expect((await callApi('/api/door/refundApply', { id: order.id, refund_remarks: '尺寸不对' }, buyer)).code).toBe(1)
  expect([await today(), await printed()]).toEqual(before)
  expect(await asked()).toEqual([DoorState.returning])

  // The factory has answered, whoever looks first.
  order.statusSince = 0
  expect([await today(), await printed()]).toEqual(before.map((sum) => (sum - Number(order.deposit)).toFixed(2)))
  expect(await asked()).toEqual([DoorState.refunded])
})
