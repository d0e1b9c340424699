/*
 * Checks through the API that a refund by the seller appears on the buyer's bills, within the
 * right dates and not on the seller's.
 */
import { beforeEach, expect, test } from 'vitest'
import { resetTables } from '../../kept.ts'
import { call, signIn } from '../../testing.ts'

beforeEach(resetTables)

test('what is paid and what comes back stand on the bills of their days, and of nobody else', async () => {
  const [buyer, seller] = [await signIn('13800000001'), await signIn('13800000002')]
  // The default range has a start but no end, so it includes bills created during the test.
  const bills = async (dateran = '2000-01-01 至 ', token = buyer) =>
    (await call('/api/my_bill/MyBillList', { page: 1, dateran }, token)).data
  const before = await bills()
  await call('/api/order/OrderEditor', { id: 5002, status: 8 }, seller)
  const after = await bills()
  expect(after.count).toBe(before.count + 1)
  expect(after.list[0]).toMatchObject({ classify: { name: '商家购物退款' }, pay_money: '-78.00' })
  // The refund counts as a negative payment, so it lowers the total by 78.
  expect(Number(after.total_money)).toBeCloseTo(before.total_money - 78)
  expect((await bills('1999-02-1 至 1999-02-9')).count).toBe(0)
  expect((await bills(undefined, seller)).count).toBe(0)
})
