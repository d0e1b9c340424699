/*
 * Checks through API calls how payments, orders and city vouchers change what merchants and
 * customers own. Before each test, the data is reset and both users log in again, so no test
 * depends on the balances another one left. Amounts are mostly compared as increases in cents.
 */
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

async function loadBalances() {
  const { balance, born_balance, today_born_balance } = (await callApi('/api/merchant/getMerchant', {}, owner)).msg
  return [balance, born_balance, today_born_balance].map(toCents)
}

/**
 * Returns a function, because the table of cases is built before `beforeEach` has set `buyer`.
 */
const createQrCodePayment = (fields: object) => () =>
  callApi('/standin/pay', { type: 1, merchant_id: 11, money: '100', ...fields }, buyer)
const setOrderStatus = (status: number, token: string) => callApi('/api/order/OrderEditor', { id: 5001, status }, token)

async function buyProducts() {
  const before = await loadBalances()
  await callApi('/api/index/doPay', { order_id: 5001, type: 4, pay_password: '123456' }, buyer)
  await setOrderStatus(3, owner)
  // The platform holds the money until the customer has received the products, but it counts as today's turnover.
  expect(await loadBalances()).toEqual([before[0], before[1], before[2]! + 10250])
  return setOrderStatus(4, buyer)
}

// The increases follow the order of `loadBalances`. The fee on 10000 cents is 38, which leaves
// 9962 in both balances, while today's turnover counts the full amount.
test.each([
  ['a QR code payment, minus the fee', createQrCodePayment({}), [9962, 9962, 10000]],
  [
    'a QR code payment, including the subsidy for a city voucher',
    createQrCodePayment({ user_coupon_id: 751 }),
    [10000, 10000, 10000],
  ],
  ['a product order once the customer has received it', buyProducts, [10250, 10250, 10250]],
])('credits the merchant with %s', async (_case, pay, expectedIncrease) => {
  const before = await loadBalances()
  expect((await pay()).code).toBe(1)
  expect((await loadBalances()).map((cents, index) => cents - before[index]!)).toEqual(expectedIncrease)
})

test('credits the customer with the cashback when a supermarket redeems a city voucher', async () => {
  const loadIncome = async () =>
    (await callApi('/api/account/AccountList', { type: 1, isMerchants: 2, page: 1 }, buyer)).data.order
  const before = await loadIncome()
  const voucher = { merchant_id: 18, user_id: 101, consume_id: 752, code: 'CQ82637824' }
  const redeemVoucher = async () => callApi('/api/coupon/useScCoupon', voucher, await logIn('13800000010'))
  expect((await redeemVoucher()).code).toBe(1)
  // The second attempt must fail, and the single new entry below shows that it credited nothing.
  expect((await redeemVoucher()).code).toBe(0)
  // Takes the entries in front of the old ones, so the list must be newest first. It also needs at
  // least one earlier entry, because `slice(0, -0)` returns nothing.
  const newIncome = (await loadIncome()).slice(0, -before.length)
  expect(newIncome).toMatchObject([{ order_pay_way: '超市返现', now_money: '20.00' }])
})

test('hides the balance and the bank card of a shop from customers', async () => {
  const { msg } = await callApi('/api/merchant/getMerchantOne', { id: 11 }, buyer)
  expect(Object.keys(msg).filter((field) => /cash|balance|opening/.test(field))).toEqual([])
})
