import { expect, test } from 'vitest'
import { received } from '../server/switches.ts'
import { openPhone } from './browser.ts'

const edits = () => received.filter(({ path }) => path === '/api/order/OrderEditor').map(({ fields }) => fields)

test('a shop ships an order, and takes back what a buyer returns; he sees each step', async () => {
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/index2')
  await shop.tap('商家发货')
  await shop.isAt('pages/appmerchant/index/order/order-state')
  const first = shop.page.locator('.page:not(.away) article', { hasText: '甜玉米粒' })
  await first.getByText('确认发货').tap()
  await shop.type('请输入物流公司和单号', '中通 ZT88')
  await shop.page.getByRole('dialog').getByText('确认发货').tap()
  await first.waitFor({ state: 'hidden' })
  expect(edits()).toMatchObject([{ status: 3, logistics_data: '中通 ZT88' }])

  const buyer = await openPhone({ as: '何老师' })
  await buyer.open('pages/my/order/order_detail', { id: 5301 })
  await buyer.sees('待收货')
  await buyer.open('pages/my/order/refund_goods', { order_id: 5303 })
  await buyer.type('请输入退货理由', '买错了')
  await buyer.tap('确认退货')
  await buyer.sees('已发送给商家')

  await shop.tap('用户退货')
  await shop.tap('石磨面粉 5 公斤')
  await shop.isAt('pages/appmerchant/index/order/Order-details')
  await shop.sees('买错了')
  await shop.tap('同意退货')
  await shop.sees('已同意退货')
  await buyer.open('pages/my/order/order_detail', { id: 5303 })
  await buyer.sees('商家同意退货')
})
