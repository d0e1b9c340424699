/*
 * Checks payments from start to finish through the API: WeChat, the user's balance, the talent
 * wallet, coupons, refunds and guests. A payment either starts with doPay, which returns a
 * prepayid that /standin/pay then completes, or goes straight to one of the paying endpoints. The
 * tests judge results by reading order statuses and balances back. Each starts with reset data and
 * a new login, but some also change the exported wallets or register order kinds directly in the
 * server's modules.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Fields } from './area.ts'
import { registerOrderKind, refundOrder, talentWallets } from './pay.ts'
import { createTalentPortalSession } from './sessions.ts'
import { callApi, logIn } from './testing.ts'

let token: string
beforeEach(async () => {
  await callApi('/standin/reset')
  token = await logIn('13800000001')
})

/**
 * The endpoint returns the order as the first element of an array. In these tests, order 5001 has
 * status 1 before payment and 2 after it.
 */
const loadOrderStatus = async (id: number) => (await callApi('/api/order/getOrderDetail', { id }, token)).data[0].status
const loadUnpaidOrder = async () => (await callApi('/api/order/getOrderDetail', { id: 5001 }, token)).data[0]
const loadBalance = async () => (await callApi('/api/user/userInfo', {}, token)).data.balance

test('marks an order as paid after the payment in WeChat, and refuses a second payment', async () => {
  const { order_number: out_trade_no } = await loadUnpaidOrder()
  const { prepayid } = (await callApi('/api/index/doPay', { type: 1, out_trade_no }, token)).data
  // doPay only prepares the WeChat payment. The order stays unpaid until /standin/pay receives the
  // prepayid.
  expect(await loadOrderStatus(5001)).toBe(1)
  expect((await callApi('/standin/pay', { prepayid })).data).toMatchObject({ order_id: 5001, money: '102.50' })
  expect(await loadOrderStatus(5001)).toBe(2)
  expect((await callApi('/standin/pay', { prepayid })).code).toBe(0)
  // Both routes to a second payment must be closed: reusing the old prepayid, and asking for a new
  // one.
  expect((await callApi('/api/index/doPay', { type: 1, out_trade_no }, token)).code).toBe(0)
})

test('places no new order if the request for an order that is already paid is sent again', async () => {
  const goods_message = (await loadUnpaidOrder()).orderDetails.map(({ good_data, order_num }: Fields) => ({
    id: good_data.id,
    norm_id: '',
    num: order_num,
    money: good_data.good_price,
  }))
  // Carries the goods as well as the existing order's id, so a server that ignored the id could
  // place and charge a second order.
  const order = { type: 1, order_id: 5001, order_type: 1, shop_id: 11, goods_message, address_id: 1 }
  const { prepayid } = (await callApi('/api/index/doPay', order, token)).data
  await callApi('/standin/pay', { prepayid })
  expect((await callApi('/api/index/doPay', order, token)).msg).toBe('订单不用付款')
})

test('pays from the balance only with the correct payment password', async () => {
  const { order_number: out_trade_no } = await loadUnpaidOrder()
  const payWith = (pay_password: string) => callApi('/api/index/doPay', { type: 4, out_trade_no, pay_password }, token)
  expect((await payWith('000000')).msg).toBe('支付密码不对')
  // A wrong password must leave the balance untouched.
  expect(await loadBalance()).toBe('1286.50')
  expect((await payWith('123456')).code).toBe(1)
  // 1286.50 minus the order's 102.50 leaves 1184.00.
  expect(await loadBalance()).toBe('1184.00')
  expect(await loadOrderStatus(5001)).toBe(2)
})

test('deducts the selected coupons from a payment to a shop in the mini program', async () => {
  const order = { type: 1, merchant_id: 11, money: '60', user_coupon_id: 701, user_third_coupon_id: 781 }
  // 58 misses the minimum for the coupons. This failed attempt mustn't use them up, because the
  // next payment needs them.
  expect((await callApi('/standin/pay', { ...order, money: '58' }, token)).msg).toBe('未达到优惠条件')
  const { data } = await callApi('/standin/pay', order, token)
  // The two coupons together take 28.00 off the 60.
  expect(data.money).toBe('32.00')
  expect(await loadOrderStatus(data.order_id)).toBe(4)
  expect((await callApi('/standin/pay', order, token)).msg).toBe('优惠券已经用过了')
})

test('pays from the talent wallet only with a login to the talent portal and a sufficient balance', async () => {
  const fields = { type: 5, order_type: 25, total_money: 68, vip_time: 90 * 86_400 }
  // The wallet counts in cents, so this is 100.00: enough for one payment of 68, but not for two.
  talentWallets[0]!.cents = 10_000
  // The app's login token doesn't open the wallet, even though it belongs to the same user.
  expect((await callApi('/api/NewBornPay/CZ_doPay', fields, token)).msg).toBe('请先登录人才服务平台')
  const portalToken = createTalentPortalSession(101)
  const reply = await callApi('/api/NewBornPay/CZ_doPay', fields, portalToken)
  expect(reply.code).toBe(1)
  const order = (await callApi('/api/order/getOrderDetail', { id: reply.data.order_id }, token)).data[0]
  expect(order.order_pay_way).toBe('人才钱包')
  expect((await callApi('/api/NewBornPay/CZ_doPay', fields, portalToken)).msg).toBe('人才钱包余额不足')
})

test('refunds each payment for an order to the account that it came from', async () => {
  // onPaid returns 1 for every payment, so all three belong to order 1, the one refunded below.
  registerOrderKind(999, { onPaid: () => 1 })
  const loadBalances = async () => [await loadBalance(), talentWallets[0]!.cents]
  const balancesBefore = await loadBalances()
  const portalToken = createTalentPortalSession(101)
  // Two payments from the balance and one from the wallet show whether a refund returns every
  // payment, and each to its own source.
  for (const type of [4, 4, 5]) {
    const payment = { order_type: 999, type, money: '8', password: '123456' }
    expect((await callApi('/api/NewBornPay/CZ_doPay', payment, portalToken)).code).toBe(1)
  }
  // The balance falls by two times 8.00, from 1286.50 to 1270.50, and the wallet by 800 cents.
  expect(await loadBalances()).toEqual(['1270.50', balancesBefore[1] - 800])
  refundOrder(1)
  expect(await loadBalances()).toEqual(balancesBefore)
})

test('lets guests pay a shop, but not use coupons or pay for other kinds of orders', async () => {
  const order = { type: 1, merchant_id: 11, money: '5', token: '' }
  // This token hides the signed-in one from beforeEach. A token without a session counts as a
  // guest, just like none.
  for (const token of ['', 'expired']) {
    expect((await callApi('/standin/pay', { ...order, token })).data.money).toBe('5.00')
  }
  expect((await callApi('/standin/pay', { ...order, user_third_coupon_id: 781 })).code).toBe(0)
  // The same payment with another order type requires a login.
  expect((await callApi('/standin/pay', { ...order, order_type: 25 })).code).toBe(401)
})

test('lets users pay for a new kind of order after registering only its number', async () => {
  registerOrderKind(999)
  const { data } = await callApi('/standin/pay', { order_type: 999, type: 1, merchant_id: 11, money: '8.5' }, token)
  expect(data.money).toBe('8.50')
  // Status 2 shows that a kind registered without options still gets a paid order.
  expect(await loadOrderStatus(data.order_id)).toBe(2)
})
