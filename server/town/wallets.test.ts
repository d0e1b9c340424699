/*
 * Pays shop 11 as a buyer and compares the amounts its owner sees before and after. Each way to
 * pay is a function that runs between the two readings and returns the last reply. The reset
 * before each test brings back order 5001, which can be paid and handed over only once.
 */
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
  const { balance, born_balance, today_born_balance } = (await call('/api/merchant/getMerchant', {}, owner)).msg
  return [balance, born_balance, today_born_balance].map(toCents)
}

/**
 * Returns a function, so that the table can hold the payment without making it yet.
 */
const paying = (fields: object) => () =>
  call('/standin/pay', { type: 1, merchant_id: 11, money: '100', ...fields }, buyer)
const step = (status: number, who: string) => call('/api/order/OrderEditor', { id: 5001, status }, who)

async function buyGoods() {
  const before = await wallets()
  await call('/api/index/doPay', { order_id: 5001, type: 4, pay_password: '123456' }, buyer)
  // Status 3 doesn't count as handed over in `incomeOf`. Only the buyer's step to 4 lets the money
  // in.
  await step(3, owner)
  // Until the customer has them, the platform keeps the money.
  expect(await wallets()).toEqual(before)
  return step(4, buyer)
}

test.each([
  ['by the shop’s code, less the fee', paying({}), [9962, 9962, 10000]],
  ['by the code, with what the city adds for a voucher', paying({ user_coupon_id: 751 }), [10000, 10000, 10000]],
  ['for goods, once they have arrived', buyGoods, [10250, 10250, 10250]],
])('a merchant has what was paid %s', async (_how, pay, more) => {
  const before = await wallets()
  expect((await pay()).code).toBe(1)
  // Differences, because opening amounts and withdrawals are in the totals too.
  expect((await wallets()).map((cents, index) => cents - before[index]!)).toEqual(more)
})

test('customers see neither the money nor the bank card of a shop', async () => {
  const { msg } = await call('/api/merchant/getMerchantOne', { id: 11 }, buyer)
  expect(Object.keys(msg).filter((field) => /cash|balance|opening/.test(field))).toEqual([])
})
