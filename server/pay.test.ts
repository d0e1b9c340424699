import { beforeEach, expect, test } from 'vitest'
import type { Fields } from './area.ts'
import { registerOrderKind, refundOrder, talentWallets } from './pay.ts'
import { createPortalSession } from './sessions.ts'
import { callApi, logIn } from './testing.ts'

let token: string
beforeEach(async () => {
  await callApi('/standin/reset')
  token = await logIn('13800000001')
})

const statusOf = async (id: number) => (await callApi('/api/order/getOrderDetail', { id }, token)).data[0].status
const firstWaiting = async () => (await callApi('/api/order/getOrderDetail', { id: 5001 }, token)).data[0]
const balance = async () => (await callApi('/api/user/userInfo', {}, token)).data.balance

test('an order is paid once WeChat has taken the money, and not twice', async () => {
  const { order_number: out_trade_no } = await firstWaiting()
  const { prepayid } = (await callApi('/api/index/doPay', { type: 1, out_trade_no }, token)).data
  expect(await statusOf(5001)).toBe(1)
  expect((await callApi('/standin/pay', { prepayid })).data).toMatchObject({ order_id: 5001, money: '102.50' })
  expect(await statusOf(5001)).toBe(2)
  expect((await callApi('/standin/pay', { prepayid })).code).toBe(0)
  expect((await callApi('/api/index/doPay', { type: 1, out_trade_no }, token)).code).toBe(0)
})

test('an order that is paid is no new one, though the request names its goods, too', async () => {
  const goods_message = (await firstWaiting()).orderDetails.map(({ good_data, order_num }: Fields) => ({
    id: good_data.id,
    norm_id: '',
    num: order_num,
    money: good_data.good_price,
  }))
  const order = { type: 1, order_id: 5001, order_type: 1, shop_id: 11, goods_message, address_id: 1 }
  const { prepayid } = (await callApi('/api/index/doPay', order, token)).data
  await callApi('/standin/pay', { prepayid })
  expect((await callApi('/api/index/doPay', order, token)).msg).toBe('订单不用付款')
})

test('the balance pays with the right password and enough money', async () => {
  const { order_number: out_trade_no } = await firstWaiting()
  const payWith = (pay_password: string) => callApi('/api/index/doPay', { type: 4, out_trade_no, pay_password }, token)
  expect((await payWith('000000')).msg).toBe('支付密码不对')
  expect(await balance()).toBe('1286.50')
  expect((await payWith('123456')).code).toBe(1)
  expect(await balance()).toBe('1184.00')
  expect(await statusOf(5001)).toBe(2)
})

test('the mini program pays a shop, less the coupons laid on the table', async () => {
  const order = { type: 1, merchant_id: 11, money: '60', user_coupon_id: 701, user_third_coupon_id: 781 }
  expect((await callApi('/standin/pay', { ...order, money: '58' }, token)).msg).toBe('未达到优惠条件')
  const { data } = await callApi('/standin/pay', order, token)
  expect(data.money).toBe('32.00')
  expect(await statusOf(data.order_id)).toBe(4)
  expect((await callApi('/standin/pay', order, token)).msg).toBe('优惠券已经用过了')
})

test('the talent wallet opens to the login of its portal, and pays until it is empty', async () => {
  const fields = { type: 5, order_type: 25, total_money: 68, vip_time: 90 * 86_400 }
  talentWallets[0]!.cents = 10_000
  expect((await callApi('/api/NewBornPay/CZ_doPay', fields, token)).msg).toBe('请先登录人才服务平台')
  const portal = createPortalSession(101)
  const first = await callApi('/api/NewBornPay/CZ_doPay', fields, portal)
  expect(first.code).toBe(1)
  const order = (await callApi('/api/order/getOrderDetail', { id: first.data.order_id }, token)).data[0]
  expect(order.order_pay_way).toBe('人才钱包')
  expect((await callApi('/api/NewBornPay/CZ_doPay', fields, portal)).msg).toBe('人才钱包余额不足')
})

test('all parts of what was paid for an order go back to where they came from', async () => {
  registerOrderKind(999, { paid: () => 1 })
  const money = async () => [await balance(), talentWallets[0]!.cents]
  const before = await money()
  const portal = createPortalSession(101)
  for (const type of [4, 4, 5]) {
    const part = { order_type: 999, type, money: '8', password: '123456' }
    expect((await callApi('/api/NewBornPay/CZ_doPay', part, portal)).code).toBe(1)
  }
  expect(await money()).toEqual(['1270.50', before[1] - 800])
  refundOrder(1)
  expect(await money()).toEqual(before)
})

test('a shop takes money from people who are not signed in, without their coupons', async () => {
  const order = { type: 1, merchant_id: 11, money: '5', token: '' }
  expect((await callApi('/standin/pay', order)).data.money).toBe('5.00')
  expect((await callApi('/standin/pay', { ...order, user_third_coupon_id: 781 })).code).toBe(0)
  expect((await callApi('/standin/pay', { ...order, order_type: 25 })).code).toBe(401)
})

test('a new kind of order is payable by its number alone', async () => {
  registerOrderKind(999)
  const { data } = await callApi('/standin/pay', { order_type: 999, type: 1, merchant_id: 11, money: '8.5' }, token)
  expect(data.money).toBe('8.50')
  expect(await statusOf(data.order_id)).toBe(2)
})
