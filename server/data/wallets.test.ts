import { beforeEach, expect, test } from 'vitest'
import { toCents } from '../../src/common/money.ts'
import { callApi, logIn } from '../testing.ts'

let buyer: string
let owner: string
beforeEach(async () => {
  await callApi('/standin/reset')
  buyer = await logIn('13800000001')
  owner = await logIn('13800000002')
})

async function wallets() {
  const { balance, born_balance, today_born_balance } = (await callApi('/api/merchant/getMerchant', {}, owner)).msg
  return [balance, born_balance, today_born_balance].map(toCents)
}

const paying = (fields: object) => () =>
  callApi('/standin/pay', { type: 1, merchant_id: 11, money: '100', ...fields }, buyer)
const step = (status: number, who: string) => callApi('/api/order/OrderEditor', { id: 5001, status }, who)

async function buyGoods() {
  const before = await wallets()
  await callApi('/api/index/doPay', { order_id: 5001, type: 4, pay_password: '123456' }, buyer)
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
  expect((await wallets()).map((cents, index) => cents - before[index]!)).toEqual(more)
})

test('what a supermarket gives back for a voucher is in the wallet of who has spent the money', async () => {
  const account = async () =>
    (await callApi('/api/account/AccountList', { type: 1, isMerchants: 2, page: 1 }, buyer)).data.order
  const before = await account()
  const voucher = { merchant_id: 18, user_id: 101, consume_id: 752, code: 'CQ82637824' }
  const writeOff = async () => callApi('/api/coupon/useScCoupon', voucher, await logIn('13800000010'))
  expect((await writeOff()).code).toBe(1)
  expect((await writeOff()).code).toBe(0)
  expect((await account()).slice(0, -before.length)).toMatchObject([{ order_pay_way: '超市返现', now_money: '20.00' }])
})

test('customers see neither the money nor the bank card of a shop', async () => {
  const { msg } = await callApi('/api/merchant/getMerchantOne', { id: 11 }, buyer)
  expect(Object.keys(msg).filter((field) => /cash|balance|opening/.test(field))).toEqual([])
})
