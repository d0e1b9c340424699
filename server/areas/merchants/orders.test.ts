import { beforeEach, expect, test } from 'vitest'
import { resetTables } from '../../tables.ts'
import { refundOrder } from '../../pay.ts'
import { storedCards } from '../../data/coupons.ts'
import { findPersonById } from '../../data/people.ts'
import { callApi, logIn } from '../../testing.ts'

beforeEach(resetTables)

const beans = { id: 2103, norm_id: '', num: 4, money: '12.50' }
const order = { type: 1, order_type: 1, shop_id: 11, merchant_id: 11, address_id: 1, money: '50.00' }

test('an order costs what the app has reckoned, and takes its coupons and goods along', async () => {
  const token = await logIn('13800000001')
  await callApi('/api/good/AddShopCar', { merchant_message_id: 11, id: 1, good_id: 2103, change_shop_num: 4 }, token)
  const pay = (money: string) => {
    const goods_message = JSON.stringify([{ ...beans, money }])
    return callApi('/standin/pay', { ...order, goods_message, user_third_coupon_id: '781' }, token)
  }
  expect((await pay('0.01')).code).toBe(0)

  const { order_id, money } = (await pay('12.50')).data
  // Fifty yuan, less five for the member and a voucher of twenty.
  expect(money).toBe('25.00')
  const placed = (await callApi('/api/order/getOrderDetail', { id: order_id }, token)).data[0]
  expect(placed).toMatchObject({ status: 2, now_money: '25.00', discount: '20.00', takefood_user: '5.00' })
  expect((await callApi('/api/good/getShopCartList', { merchant_message_id: 11 }, token)).data).toEqual([])
  expect((await pay('12.50')).msg).toBe('优惠券已经用过了')
})

test('stored cards pay a shop like money, and get it back for what is returned', async () => {
  const [buyer, owner] = [await logIn('13800000001'), await logIn('13800000002')]
  const purse = async () => Number((await callApi('/api/merchant/getMerchant', {}, owner)).msg.balance)
  const cards = () => storedCards.slice(0, 2).map(({ cents }) => cents)
  const buy = async (num: number) => {
    const goods_message = [{ ...beans, num, good_price: beans.money }]
    const remarks = storedCards.map(({ card_no }) => card_no)
    return callApi('/api/user/payCardOrder', { goods_message, remarks, merchant_id: 11, address_id: 1 }, buyer)
  }
  const before = await purse()
  expect((await buy(32)).msg).toBe('卡余额不足')
  const { order_id: id } = (await buy(30)).data
  expect(cards()).toEqual([0, 1250])
  for (const [status, who] of [
    [3, owner],
    [4, buyer],
  ] as const)
    await callApi('/api/order/OrderEditor', { id, status }, who)
  expect((await purse()) - before).toBeCloseTo(337.5)
  refundOrder(id)
  expect(cards()).toEqual([30000, 5000])
  expect(await purse()).toBeCloseTo(before)
})

const rice = { ...order, goods_message: [{ id: 2101, norm_id: 21011, num: 2, money: '45' }], user_third_coupon_id: 782 }
test.each([
  ['a coupon', { type: 1, order_type: 3, shop_id: 11, coupon_id: 731 }, 160],
  ['goods, which a voucher pays in part,', rice, 450],
])('whoever has shared %s earns what its button names, until the buyer is paid back', async (_what, fields, cents) => {
  const token = await logIn('13800000001')
  const earned = async (sharer: number) => {
    const before = findPersonById(sharer)!.cents
    const { data } = await callApi('/standin/pay', { ...fields, share_user_id: sharer }, token)
    const more = findPersonById(sharer)!.cents - before
    refundOrder(data.order_id)
    expect(findPersonById(sharer)!.cents).toBe(before)
    return more
  }
  expect([await earned(104), await earned(101)]).toEqual([cents, 0])
})

test('who buys at his own shop sends it to himself, and receives it', async () => {
  const owner = await logIn('13800000002')
  const goods_message = [{ ...beans, num: 1 }]
  const { order_id: id } = (await callApi('/standin/pay', { ...order, goods_message }, owner)).data
  const step = async (status: number) => (await callApi('/api/order/OrderEditor', { id, status }, owner)).code
  expect([await step(4), await step(3), await step(4)]).toEqual([0, 1, 1])
})
