/*
 * Sends orders through the API and checks what the server charges, refuses and changes. The mall
 * tests vary one sample order through `pay`, and the membership test overrides its kind, price and
 * duration. Paying uses up coupons and changes the cart or the membership, so the tables are reset
 * before each test.
 */
import { beforeEach, expect, test } from 'vitest'
import { refundOrder } from '../../pay.ts'
import { resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

let token = ''
beforeEach(async () => {
  resetTables()
  token = await logIn('13800000001')
})

const line = { goods_id: 885002, type: 1, sku: '885002-1', num: 2, price: '69.90', title: '保温壶', cover: '' }
/**
 * The total is 2 × 69.90 for the goods plus 6.00 for shipping. It must be the full price, because
 * the server compares it before subtracting discounts.
 */
const order = { order_type: 24, address_id: 2, goods: [line], total_money: '145.80', type: 4, password: '123456' }
const pay = (changedFields: object = {}) => callApi('/api/NewBornPay/CZ_doPay', { ...order, ...changedFields }, token)
async function getCartSize() {
  const { data } = await callApi('/api/good/getShopCartList', { merchant_message_id: 0 }, token)
  return data.length
}

test('the server calculates the price of a mall order itself, and removes the products from the cart', async () => {
  const initialCartSize = await getCartSize()
  const addToCart = (data: object) =>
    callApi('/api/good/AddShopCar', { merchant_message_id: 0, good_num: 1, data }, token)
  await addToCart(line)
  // `is_sell` is part of the key that matches ordered products with cart rows, so this resale row
  // stays when the regular one is bought.
  await addToCart({ ...line, is_sell: 1 })

  // Refused in turn for a wrong total, an unknown address, too little stock, a platform coupon
  // above the product's limit, and an unusable pickup card.
  const invalidFields = [
    { total_money: '1.00' },
    { address_id: 99 },
    { goods: [{ ...line, num: 9999 }] },
    { user_coupon_id: 791 },
    { user_third_coupon_id: 1 },
  ]
  for (const fields of invalidFields) expect((await pay(fields)).code, JSON.stringify(fields)).toBe(0)
  expect(await getCartSize()).toBe(initialCartSize + 2)

  // The member discount is 5 %, and the pickup card pays 10 yuan.
  const { code, data } = await pay({ user_third_coupon_id: 783 })
  // In cents: 14580 − 699 (5 % of 13980, without shipping) − 1000 = 12881.
  expect([code, data.money]).toEqual([1, '128.81'])
  expect(await getCartSize()).toBe(initialCartSize + 1)
  const paidOrder = (await callApi('/api/order/getOrderDetail', { id: data.order_id }, token)).data[0]
  expect(paidOrder).toMatchObject({ order_type: 24, status: 2, order_price: '128.81' })
  expect(paidOrder).toMatchObject({ discount: '10.00', takefood_user: '6.99', order_message: '含运费6.00元' })
  expect((await pay({ user_third_coupon_id: 783 })).code).toBe(0)
})

test('coupons and pickup cards can be used again after the order has been refunded', async () => {
  const pan = { ...line, goods_id: 885001, sku: '885001-1', num: 1 }
  const torch = { ...line, goods_id: 885015, sku: '', num: 1 }
  const usedCards = { user_coupon_id: 791, user_third_coupon_id: 783, single_coupon: [1] }
  const buyWithCards = () => pay({ goods: [pan, torch], total_money: '189.00', ...usedCards })
  const { code, data } = await buyWithCards()
  expect(code).toBe(1)
  expect((await buyWithCards()).code).toBe(0)
  refundOrder(data.order_id)
  expect((await buyWithCards()).code).toBe(1)
})

test('a membership can only be bought at a price from the app, and extends the current membership', async () => {
  const getEndTime = async () => (await callApi('/api/user/getUserCard', {}, token)).data.end_time
  const initialEndTime = await getEndTime()
  // The server divides `vip_time` by 86,400 and looks up the prices for 180 days, which are 88 and
  // 488 yuan.
  const buyHalfYear = (yuan: number) => pay({ order_type: 25, total_money: yuan, vip_time: 180 * 86_400 })
  expect((await buyHalfYear(1)).code).toBe(0)
  expect(await getEndTime()).toBe(initialEndTime)
  expect((await buyHalfYear(88)).data.money).toBe('88.00')
  expect(await getEndTime()).toBe(initialEndTime + 180 * 86_400)
})
