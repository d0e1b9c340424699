import { beforeEach, expect, test } from 'vitest'
import { resetTables } from '../../kept.ts'
import { call, signIn } from '../../testing.ts'

beforeEach(resetTables)

const beans = { id: 2103, norm_id: '', num: 4, money: '12.50' }
const order = { type: 1, order_type: 1, shop_id: 11, merchant_id: 11, address_id: 1, money: '50.00' }

test('an order costs what the app has reckoned, and takes its coupons and goods along', async () => {
  const token = await signIn('13800000001')
  await call('/api/good/AddShopCar', { merchant_message_id: 11, id: 1, good_id: 2103, change_shop_num: 4 }, token)
  const pay = (money: string) => {
    const goods_message = JSON.stringify([{ ...beans, money }])
    return call('/standin/pay', { ...order, goods_message, user_third_coupon_id: '781' }, token)
  }
  expect((await pay('0.01')).code).toBe(0)

  const { order_id, money } = (await pay('12.50')).data
  // Fifty yuan, less five for the member and a voucher of twenty.
  expect(money).toBe('25.00')
  const placed = (await call('/api/order/getOrderDetail', { id: order_id }, token)).data[0]
  expect(placed).toMatchObject({ status: 2, now_money: '25.00', discount: '20.00', takefood_user: '5.00' })
  expect((await call('/api/good/getShopCartList', { merchant_message_id: 11 }, token)).data).toEqual([])
  expect((await pay('12.50')).msg).toBe('优惠券已经用过了')
})
