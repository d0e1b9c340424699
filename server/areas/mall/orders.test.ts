import { beforeEach, expect, test } from 'vitest'
import { resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

let token = ''
beforeEach(async () => {
  resetTables()
  token = await logIn('13800000001')
})

const shoe = { goods_id: 885002, type: 1, sku: '885002-1', num: 2, price: '69.90', title: '保温壶', cover: '' }
const order = { order_type: 24, address_id: 2, goods: [shoe], total_money: '145.80', type: 4, password: '123456' }
const pay = (more: object = {}) => callApi('/api/NewBornPay/CZ_doPay', { ...order, ...more }, token)
const cart = async () => (await callApi('/api/good/getShopCartList', { merchant_message_id: 0 }, token)).data.length

test('a mall order is charged as the server reckons it, and takes its goods out of the cart', async () => {
  const before = await cart()
  await callApi('/api/good/AddShopCar', { merchant_message_id: 0, good_num: 1, data: shoe }, token)
  await callApi('/api/good/AddShopCar', { merchant_message_id: 0, good_num: 1, data: { ...shoe, is_sell: 1 } }, token)

  const refused = [
    { total_money: '1.00' },
    { address_id: 99 },
    { goods: [{ ...shoe, num: 9999 }] },
    { user_coupon_id: 791 },
    { user_third_coupon_id: 1 },
  ]
  for (const more of refused) expect((await pay(more)).code, JSON.stringify(more)).toBe(0)
  expect(await cart()).toBe(before + 2)

  // Members pay 5 % less, and the card takes 10 yuan off.
  const { code, data } = await pay({ user_third_coupon_id: 783 })
  expect([code, data.money]).toEqual([1, '128.81'])
  expect(await cart()).toBe(before + 1)
  const bought = (await callApi('/api/order/getOrderDetail', { id: data.order_id }, token)).data[0]
  expect(bought).toMatchObject({ order_type: 24, status: 2, order_price: '128.81' })
  expect(bought).toMatchObject({ discount: '10.00', takefood_user: '6.99', order_message: '含运费6.00元' })
  expect((await pay({ user_third_coupon_id: 783 })).code).toBe(0)
})

test('a membership costs what the app offers, and makes the term longer', async () => {
  const end = async () => (await callApi('/api/user/getUserCard', {}, token)).data.end_time
  const before = await end()
  const buy = (yuan: number) => pay({ order_type: 25, total_money: yuan, vip_time: 180 * 86_400 })
  expect((await buy(1)).code).toBe(0)
  expect(await end()).toBe(before)
  expect((await buy(88)).data.money).toBe('88.00')
  expect(await end()).toBe(before + 180 * 86_400)
})
