import { expect, test } from 'vitest'
import { receivedRequests } from '../server/faults.ts'
import { hoursAgo } from '../server/tables.ts'
import { products } from '../server/data/products.ts'
import { orders, getOrdersSoldBy } from '../server/data/orders.ts'
import { findShopById } from '../server/data/shops.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'

async function choose(phone: Phone, row: string, ...ways: string[]) {
  await phone.tap(row)
  for (const way of ways) await phone.page.locator('.van-popup:visible').getByText(way, { exact: true }).tap()
  await phone.tap('确认')
}
const rowOf = ({ top }: Phone, goods: string) => top.locator('article', { hasText: goods }).first()

test('a merchant publishes a product, sells and ships it, and takes it back; the customer sees each step', async () => {
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/pdm/index_pdm')
  await shop.tap('添加')
  await shop.type('商品名称', '新磨豆浆')
  for (const slot of ['添加商品缩略图', '添加商品图片']) await choosePicture(shop, slot)
  await shop.type('商品价格', '6.5')
  await shop.type('商品价格单位', '元')
  await choose(shop, '请选择主分类', '粮油生鲜')
  await choose(shop, '先在“分类管理”添加再来选择', '酒水')
  await shop.tap('确认发布')
  await shop.sees('上传成功')
  await shop.sees('新磨豆浆')
  const goods = products.at(-1)!
  expect(goods).toMatchObject({ good_name: '新磨豆浆', good_price: 6.5, classify_id: 116 })

  const buyer = await openPhone({ as: '林小满' })
  await buyer.open('pages/merchant/shop/shop', { id: 11 })
  await buyer.sees('五谷礼盒')
  await buyer.misses('新磨豆浆')
  goods.review_ends = 0
  await buyer.relaunch('pages/merchant/shop/shop', { id: 11 })
  await buyer.tap('新磨豆浆')
  await buyer.isAt('pages/merchant/commodity/commodity')
  await buyer.tap('立即下单')
  await buyer.tap('确认购买')
  await buyer.isAt('pages/merchant/place_order/place_order')
  await buyer.sees('新磨豆浆')
  await buyer.settles()
  await buyer.tap('立即下单')
  await buyer.tap('微信')
  await buyer.tap('支付')
  await buyer.isAt('pages/publicPage/successpay')
  const order = orders[0]!

  await shop.relaunch('pages/appmerchant/index/index2')
  await shop.tap('商家发货')
  await shop.isAt('pages/appmerchant/index/order/order-state')
  await rowOf(shop, '新磨豆浆').getByText('确认发货').tap()
  await shop.type('请输入物流公司和单号', '中通 ZT88')
  await shop.page.getByRole('dialog').getByText('确认发货').tap()
  await rowOf(shop, '新磨豆浆').waitFor({ state: 'hidden' })
  const sent = receivedRequests.filter(({ path }) => path === '/api/order/OrderEditor').map(({ fields }) => fields)
  expect(sent).toMatchObject([{ id: order.id, status: 3, logistics_data: '中通 ZT88' }])
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.sees('待收货')

  // Nothing can be returned on the day it was bought.
  order.create_time = formatTime(hoursAgo(24))
  await buyer.relaunch('pages/my/order/refund_goods', { order_id: order.id })
  await buyer.type('请输入退货理由', '买错了')
  await buyer.tap('确认退货')
  await buyer.sees('已发送给商家')
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.sees('退货申请中')
  await shop.tap('用户退货')
  await shop.tap('新磨豆浆')
  await shop.isAt('pages/appmerchant/index/order/Order-details')
  await shop.sees('买错了')
  await shop.tap('同意退货')
  await shop.sees('已同意退货')
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.sees('商家同意退货')

  await shop.relaunch('pages/appmerchant/index/pdm/index_pdm')
  await shop.tap('下架')
  await shop.misses('新磨豆浆')
  await buyer.relaunch('pages/merchant/commodity/commodity', { id: goods.id })
  await buyer.sees('商品已下架')
})

test('an older order, which only names its address, tells the shop where it went', async () => {
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/order/Order-details', { id: 5305 })
  await shop.sees('青禾县桑溪镇书院街 8 号教师楼(书院里)')
})

test('a return that the shop refuses stands so on both sides', async () => {
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/order/order-state', { status: 6 })
  await rowOf(shop, '胚芽米').getByText('拒绝退货').tap()
  await shop.sees('已拒绝')
  await rowOf(shop, '胚芽米').waitFor({ state: 'hidden' })
  await shop.relaunch('pages/appmerchant/index/order/order-state', { status: 9 })
  await shop.sees('胚芽米')
  const tab = (await shop.page.getByRole('tab', { name: '拒绝退货' }).boundingBox())!
  expect(tab.x + tab.width).toBeLessThanOrEqual(375)

  const buyer = await openPhone({ as: '何老师' })
  await buyer.open('pages/my/order/order_detail', { id: 5306 })
  await buyer.sees('商家拒绝退货')
})

test('a late answer to one shipped order leaves the number that is typed for the next', async () => {
  const waiting = getOrdersSoldBy(findShopById(11)!).filter(({ order_type }) => order_type === 1)
  for (const order of waiting.slice(0, 2)) order.status = 2
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/appmerchant/index/order/order-state', { status: 2 })
  const [buttons, box] = [shop.top.getByRole('button', { name: '确认发货' }), shop.page.getByRole('dialog')]
  const field = '请输入物流公司和单号'
  await buttons.first().tap()
  await shop.type(field, '中通 ZT1')
  await shop.hold()
  await box.getByText('确认发货').tap()
  await box.getByText('取消').tap()
  await box.waitFor({ state: 'hidden' })
  await buttons.nth(1).tap()
  await shop.type(field, '中通 ZT2')
  await shop.release()
  await expect.poll(() => buttons.count()).toBeLessThan(waiting.length)
  expect(await shop.page.getByPlaceholder(field).inputValue()).toBe('中通 ZT2')
  await box.getByText('确认发货').tap()
  await box.waitFor({ state: 'hidden' })
  const sent = receivedRequests.filter(({ path }) => path === '/api/order/OrderEditor').map(({ fields }) => fields)
  expect(sent.map(({ logistics_data }) => logistics_data)).toEqual(['中通 ZT1', '中通 ZT2'])
})
