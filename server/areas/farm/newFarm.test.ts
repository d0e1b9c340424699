/*
 * Drives the farm API end to end through `callApi`, using the tokens that `logIn` returns. Calls
 * to `/standin/` routes move things along between the app's own requests, such as setting an
 * application's status or paying an order. The stages of the first test build on each other, from
 * application to feed stock to animal to sale, so their order matters. The second test needs just
 * a login and an order that already exists.
 */
import { beforeEach, expect, test } from 'vitest'
import { animals } from '../../data/farm.ts'
import { findLastSms } from '../../sms.ts'
import { callApi, logIn } from '../../testing.ts'
import { merchantApplications } from '../backOffice/application.ts'

beforeEach(async () => void (await callApi('/standin/reset')))
const getFarmOverview = async (token: string) => (await callApi('/api/niu/baseInfo', {}, token)).data

test('lets a new farmer buy feed, feed the cattle, and sell an animal, which then belongs to the buyer who paid', async () => {
  const [farmer, buyer] = [await logIn('13800000001'), await logIn('13800000013')]
  const cattleFarmFields = { classify_one: 4, classify_two: 41, id_card_img: [] }
  const application = { merchant_name: '新坡牛场', customer_phone: '0771-6810099', ...cattleFarmFields }
  expect((await callApi('/api/merchant/Apply', application, farmer)).code).toBe(1)
  // The application submitted above is the last row, so nothing else may apply between these two
  // calls.
  await callApi('/standin/application', { id: merchantApplications.at(-1)!.id, status: 2 })

  const feedProducts = [
    { shop_id: 31, id: 31_001, num: 2, money: 148 },
    { shop_id: 32, id: 32_001, num: 1, money: 160 },
  ]
  for (const { shop_id, ...product } of feedProducts) {
    const order = { order_type: 1, type: 1, shop_id, address_id: 1, goods_message: [{ norm_id: 0, ...product }] }
    expect((await callApi('/standin/pay', order, farmer)).code).toBe(1)
  }
  expect((await callApi('/api/niu/touwei', { siliao: 60, gancao: 100 }, farmer)).msg).toBe('喂食成功')
  // The stock before this feeding must have been 160 and 600: 160 - 60 = 100 and 600 - 100 = 500.
  expect(await getFarmOverview(farmer)).toMatchObject({ siliao: 100, gancao: 500, qingzhu: 0 })

  const xinpian_num = '156002600000900'
  await callApi('/api/niu/addNiu', { good_name: '安格斯牛', niu_color: '母牛', niu_weight: 800 }, farmer)
  const { id } = animals.at(-1)!
  await callApi('/api/niu/niuRulan', { id, xinpian_num }, farmer)
  await callApi('/api/niu/sendMakeOrderMsg', {}, farmer)
  const saleFields = {
    form_car: 0,
    goodData: id,
    weight: 820,
    unit_price: 14.5,
    code: findLastSms('13800000001')!.code,
  }
  // One digit of the receiver's phone number is wrong.
  const receiver = { toUser: '孟远山', toUserPhone: '13800000913', toUserAddress: '石桥镇五里坡 7 组' }
  const { data: sale } = await callApi('/api/niu/makeOrderFromXp', { ...saleFields, ...receiver }, farmer)
  expect((await callApi('/standin/pay', { orderid: sale.orderId, type: 1 }, buyer)).code).toBe(1)
  await callApi('/api/niu/sendShouhuoMsg', { order_id: sale.orderId }, buyer)
  const signature = { order_id: sale.orderId, code: findLastSms('13800000013')!.code }
  expect((await callApi('/api/niu/qianshou', signature, buyer)).msg).toBe('签收成功')
  // The typed phone number is not the buyer's, so this name shows that ownership followed the
  // account that paid.
  expect((await callApi('/api/niu/goodDetailFromXp', { xinpian_num })).data.merchant_name).toBe('石桥孟家牛场')
})

test('adds feed from an older order to the stock as soon as the order is paid', async () => {
  const farmer = await logIn('13800000003')
  const { siliao } = await getFarmOverview(farmer)
  expect((await callApi('/standin/pay', { orderid: 6021, type: 1 }, farmer)).code).toBe(1)
  // Comparing with the stock read before payment keeps the test independent of the starting
  // amount. The order must add 600 + 320 = 920.
  expect((await getFarmOverview(farmer)).siliao).toBe(siliao + 6 * 100 + 4 * 80)
})
