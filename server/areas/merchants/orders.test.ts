/*
 * Tests the order flow through the API, from login and cart to payment, delivery and refund. The
 * tests compare exact amounts, so they depend on the initial prices, card balances and stock in
 * the tables. Some steps bypass the API: they read or change the tables directly, or call
 * `refundOrder`. Amounts in requests and orders are in yuan, while stored balances are in cents.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedCards } from '../../data/coupons.ts'
import { findPersonById } from '../../data/people.ts'
import { findProductById } from '../../data/products.ts'
import { refundOrder } from '../../pay.ts'
import { resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

// The tests use up cards, change stock and move money. Without the reset, the amounts in later
// tests would depend on the tests before them.
beforeEach(resetTables)

/**
 * Four units at 12.50 yuan cost 50 yuan. The empty `norm_id` means that there is no variant, so
 * the member discount applies.
 */
const beans = { id: 2103, norm_id: '', num: 4, money: '12.50' }
const orderFields = { type: 1, order_type: 1, shop_id: 11, merchant_id: 11, address_id: 1, money: '50.00' }

test('charges the price that the app has shown, and uses up the coupons and the cart', async () => {
  const token = await logIn('13800000001')
  // The quantity has to equal the 4 units in the order. The payment only removes a cart row with
  // the same quantity, and the test expects an empty cart later.
  await callApi('/api/good/AddShopCar', { merchant_message_id: 11, id: 1, good_id: 2103, change_shop_num: 4 }, token)
  const payForBeans = (money: string) => {
    const goods_message = JSON.stringify([{ ...beans, money }])
    return callApi('/standin/pay', { ...orderFields, goods_message, user_third_coupon_id: '781' }, token)
  }
  // 0.01 matches neither a valid unit price nor the total after coupons, so the payment is
  // refused. The card has to stay unused, because the next payment needs it.
  expect((await payForBeans('0.01')).code).toBe(0)

  const { order_id: id, money } = (await payForBeans('12.50')).data
  // 50 yuan, minus 5 yuan for the platform member and 20 yuan for the pickup card.
  expect(money).toBe('25.00')
  const order = (await callApi('/api/order/getOrderDetail', { id }, token)).data[0]
  expect(order).toMatchObject({ status: 2, now_money: '25.00', discount: '20.00', takefood_user: '5.00' })
  expect(order).toMatchObject({ third_coupon_info: '提货卡', user_third_coupon_id: '781' })
  expect((await callApi('/api/good/getShopCartList', { merchant_message_id: 11 }, token)).data).toEqual([])
  expect((await payForBeans('12.50')).msg).toBe('优惠券已经用过了')
})

test('refuses more units than the shop has, but always lets the buyer reduce the quantity', async () => {
  const token = await logIn('13800000001')
  const cartRow = { id: 1, merchant_message_id: 11, good_id: 2103 }
  const changeCart = (change: object) => callApi('/api/good/AddShopCar', { ...cartRow, ...change }, token)
  expect((await changeCart({ change_shop_num: 6 })).code).toBe(1)
  findProductById(2103)!.good_stock = 3

  const tooFewInStock = { code: 0, msg: '红芸豆 1 公斤：库存只有3件' }
  // The cart already has 6 units, so one more isn't possible with 3 in stock. The order below
  // fails as well, because it asks for 4.
  expect(await changeCart({ good_num: 1 })).toMatchObject(tooFewInStock)
  expect(await callApi('/standin/pay', { ...orderFields, goods_message: [beans] }, token)).toMatchObject(tooFewInStock)
  // Going from 6 to 5 is accepted although 5 is still more than the stock.
  expect((await changeCart({ change_shop_num: 5 })).data).toMatchObject({ good_num: 5 })
})

test('transfers money from stored-value cards to the shop, and refunds it to the cards', async () => {
  const buyer = await logIn('13800000001')
  const merchant = await logIn('13800000002')
  const getShopBalance = async () => Number((await callApi('/api/merchant/getMerchant', {}, merchant)).msg.balance)
  const getCardBalances = () => storedCards.slice(0, 2).map(({ cents }) => cents)
  const buyBeans = async (num: number) => {
    // This endpoint reads the unit price from `good_price` and overwrites `money` with it.
    const goods_message = [{ ...beans, num, good_price: beans.money }]
    const cardNumbers = storedCards.map(({ card_no }) => card_no)
    const fields = { goods_message, remarks: cardNumbers, merchant_id: 11, address_id: 1 }
    return callApi('/api/user/payCardOrder', fields, buyer)
  }
  const balanceBefore = await getShopBalance()
  // The two cards contain 300 and 50 yuan. With the 10% member discount, 32 units cost 360 yuan,
  // which is too much, while 30 units cost 337.50. That empties the first card and leaves 12.50 on
  // the second.
  expect((await buyBeans(32)).msg).toBe('卡余额不足')
  const { order_id: id } = (await buyBeans(30)).data
  expect(getCardBalances()).toEqual([0, 1250])
  // The shop gets the money after the merchant has sent the order and the buyer has received it.
  await callApi('/api/order/OrderEditor', { id, status: 3 }, merchant)
  await callApi('/api/order/OrderEditor', { id, status: 4 }, buyer)
  expect((await getShopBalance()) - balanceBefore).toBeCloseTo(337.5)
  // The shop already has the money at this point, so the refund must take it back as well as
  // refill both cards.
  refundOrder(id)
  expect(getCardBalances()).toEqual([30000, 5000])
  expect(await getShopBalance()).toBeCloseTo(balanceBefore)
})

const riceOrder = {
  ...orderFields,
  goods_message: [{ id: 2101, norm_id: 21011, num: 2, money: '45' }],
  user_third_coupon_id: 782,
}
// The expected commissions are in cents. The one for the product is calculated from its regular
// price, so the pickup card doesn't reduce it.
test.each([
  ['a coupon', { type: 1, order_type: 3, shop_id: 11, coupon_id: 731 }, 160],
  ['a product that is partly paid with a pickup card', riceOrder, 450],
])('pays the commission for sharing %s, and takes it back after a refund', async (_what, fields, commission) => {
  const token = await logIn('13800000001')
  const buyFromSharer = async (sharerId: number) => {
    const balanceBefore = findPersonById(sharerId)!.cents
    const { data } = await callApi('/standin/pay', { ...fields, share_user_id: sharerId }, token)
    const earnedCents = findPersonById(sharerId)!.cents - balanceBefore
    // The refund also makes card 782 usable again. Otherwise, the second purchase in this test
    // would be refused.
    refundOrder(data.order_id)
    expect(findPersonById(sharerId)!.cents).toBe(balanceBefore)
    return earnedCents
  }
  // The buyer has the id 101. Users earn nothing for their own orders.
  expect([await buyFromSharer(104), await buyFromSharer(101)]).toEqual([commission, 0])
})

test('lets merchants who buy in their own shop send and receive the order', async () => {
  const merchant = await logIn('13800000002')
  const goods_message = [{ ...beans, num: 1 }]
  const { order_id: id } = (await callApi('/standin/pay', { ...orderFields, goods_message }, merchant)).data
  const setStatus = async (status: number) => (await callApi('/api/order/OrderEditor', { id, status }, merchant)).code
  // The calls run from left to right. The buyer can't confirm receipt (4) of an order that hasn't
  // been sent (3), so the first call fails and the same call succeeds at the end.
  expect([await setStatus(4), await setStatus(3), await setStatus(4)]).toEqual([0, 1, 1])
})
