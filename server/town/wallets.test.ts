import { beforeEach, expect, test } from 'vitest'
import { toCents } from '../../src/common/money.ts'
import { call, signIn } from '../testing.ts'

let buyer: string
let owner: string
beforeEach(async () => {
  await call('/standin/reset')
  buyer = await signIn('13800000001')
  owner = await signIn('13800000002')
})

async function wallets() {
  const { msg, data } = await call('/api/merchant/getMerchant', {}, owner)
  const { balance, born_balance, today_born_balance } = data ?? msg
  return [balance, born_balance, today_born_balance].map(toCents)
}

const paying = (fields: object) => () =>
  call('/standin/pay', { type: 1, merchant_id: 11, money: '100', ...fields }, buyer)
const order = { order_id: 5001, type: 4, pay_password: '123456' }

test.each([
  ['by the shop’s code, less the fee', paying({}), [0, 9962, 10000]],
  ['by the code, with what the city adds for a voucher', paying({ user_coupon_id: 751 }), [10000, 0, 0]],
  ['for goods', () => call('/api/index/doPay', order, buyer), [10250, 0, 0]],
])('a merchant has at once what was paid %s', async (_how, pay, more) => {
  const before = await wallets()
  expect((await pay()).code).toBe(1)
  expect((await wallets()).map((cents, index) => cents - before[index]!)).toEqual(more)
})

test('what a merchant gives back leaves his wallet', async () => {
  const before = await wallets()
  await call('/api/index/doPay', order, buyer)
  expect((await call('/api/order/OrderEditor', { id: 5001, status: 8 }, owner)).code).toBe(1)
  expect(await wallets()).toEqual(before)
})

test('customers see neither the money nor the bank card of a shop', async () => {
  const { msg, data } = await call('/api/merchant/getMerchantOne', { id: 11 }, buyer)
  expect(Object.keys(data ?? msg).filter((field) => /cash|balance|opening/.test(field))).toEqual([])
})
