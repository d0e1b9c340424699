/*
 * Runs the merchant's side of a shop, and in several tests the buyer's side too, on separate
 * phones that share one server. Each action is made on one phone and then checked on the other, in
 * the server's tables or in its log of requests. The tests change rows of these tables directly
 * where the app would need time to pass or a certain status. Some tests delay replies or make them
 * stale, or repeat a tap, to check that the app doesn't act on the wrong order.
 */
import { expect, test } from 'vitest'
import { orders, getOrdersSoldBy } from '../server/data/orders.ts'
import { products } from '../server/data/products.ts'
import { findShopById } from '../server/data/shops.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { hoursAgo } from '../server/tables.ts'
import { formatTime } from '../src/common/time.ts'
import { choosePicture, openPhone, type Phone } from './browser.ts'

/** Opens the picker of a form field, taps the options and confirms them. */
async function chooseOptions(phone: Phone, fieldName: string, ...options: string[]) {
  await phone.tap(fieldName)
  // The options are tapped in the given order, so a picker with several levels needs the outer
  // level first. Only the visible popup is searched, because the same text may also appear
  // elsewhere on the page.
  for (const option of options) await phone.page.locator('.van-popup:visible').getByText(option, { exact: true }).tap()
  await phone.tap('确认')
}
/**
 * The locator is evaluated again at each use. Waiting for `hidden` therefore succeeds once the
 * card has left the list, provided that no other card contains the same product name.
 */
const findOrderCard = ({ topPage }: Phone, productName: string) =>
  topPage.locator('article', { hasText: productName }).first()

test('lets a merchant publish, sell and ship a product and accept its return, and shows the buyer each step', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/pdm/index_pdm')
  await merchant.tap('添加')
  await merchant.fillIn('商品名称', '新磨豆浆')
  for (const slot of ['添加商品缩略图', '添加商品图片']) await choosePicture(merchant, slot)
  await merchant.fillIn('商品价格', '6.5')
  await merchant.fillIn('商品价格单位', '元')
  await chooseOptions(merchant, '请选择主分类', '粮油生鲜')
  await chooseOptions(merchant, '先在“分类管理”添加再来选择', '酒水')
  await merchant.tap('确认发布')
  await merchant.expectText('上传成功')
  await merchant.expectText('新磨豆浆')
  // A new product is added at the end of the table. This is the server's own row, so the changes
  // to `review_ends` below take effect on the server.
  const product = products.at(-1)!
  expect(product).toMatchObject({ good_name: '新磨豆浆', good_price: 6.5, classify_id: 116 })

  // Buyers don't see the product until it has been reviewed. On a busy machine, the review would end too early.
  product.review_ends = Infinity
  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage('pages/merchant/shop/shop', { id: 11 })
  // Waiting for another product first makes sure that the shop has loaded. Otherwise the new
  // product could be absent just because nothing is shown yet.
  await buyer.expectText('五谷礼盒')
  await buyer.expectNoText('新磨豆浆')
  // End the review now.
  product.review_ends = 0
  await buyer.relaunch('pages/merchant/shop/shop', { id: 11 })
  await buyer.tap('新磨豆浆')
  await buyer.expectPage('pages/merchant/commodity/commodity')
  await buyer.tap('立即下单')
  await buyer.tap('确认购买')
  await buyer.expectPage('pages/merchant/place_order/place_order')
  await buyer.expectText('新磨豆浆')
  await buyer.waitUntilLoaded()
  await buyer.tap('立即下单')
  await buyer.tap('微信')
  await buyer.tap('支付')
  await buyer.expectPage('pages/publicPage/successpay')
  // Unlike products, new orders come first in their table.
  const order = orders[0]!

  // The merchant ships the product.
  await merchant.relaunch('pages/appmerchant/index/index2')
  await merchant.tap('商家发货')
  await merchant.expectPage('pages/appmerchant/index/order/order-state')
  await findOrderCard(merchant, '新磨豆浆').getByText('确认发货').tap()
  // The dialog covers the order, so it repeats the recipient.
  await merchant.page.getByRole('dialog').getByText('林小满 13800000001').waitFor()
  await merchant.fillIn('请输入物流公司和单号', '中通 ZT88')
  await merchant.page.getByRole('dialog').getByText('确认发货').tap()
  await findOrderCard(merchant, '新磨豆浆').waitFor({ state: 'hidden' })
  const shipmentRequests = receivedRequests
    .filter(({ path }) => path === '/api/order/OrderEditor')
    .map(({ fields }) => fields)
  // `toMatchObject` also compares the length of arrays, so this fails if the shipment was sent
  // twice.
  expect(shipmentRequests).toMatchObject([{ id: order.id, status: 3, logistics_data: '中通 ZT88' }])
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.expectText('待收货')
  await buyer.expectText('中通 ZT88')

  // Products can't be returned on the day of purchase, so pretend that the order is from yesterday.
  order.create_time = formatTime(hoursAgo(24))
  await buyer.relaunch('pages/my/order/refund_goods', { order_id: order.id })
  await buyer.fillIn('请输入退货理由', '买错了')
  await buyer.tap('确认退货')
  await buyer.expectText('已发送给商家')
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.expectText('退货申请中')
  await merchant.tap('用户退货')
  await merchant.tap('新磨豆浆')
  await merchant.expectPage('pages/appmerchant/index/order/Order-details')
  await merchant.expectText('买错了')
  // The fault must be set before the tap. It makes one reply show the order as it was before the
  // approval, and the app must not bring the button back because of it.
  setFault({ path: '/api/order/getOrderDetail', stale: true, times: 1 })
  await merchant.tap('同意退货')
  await merchant.expectText('已同意')
  // `count` doesn't wait. Without this line, the check could pass before the stale reply has
  // arrived.
  await merchant.waitUntilLoaded()
  expect(await merchant.topPage.getByRole('button', { name: '同意退货' }).count()).toBe(0)
  await merchant.expectText('已同意退货')
  await buyer.relaunch('pages/my/order/order_detail', { id: order.id })
  await buyer.expectText('商家同意退货')

  // The merchant removes the product from the shop.
  await merchant.relaunch('pages/appmerchant/index/pdm/index_pdm')
  await merchant.fillIn('按名称搜索', '豆浆')
  // The button below is found by its text alone, so the search must first have narrowed the list
  // to the one product that is to be removed.
  await expect.poll(() => merchant.topPage.getByText('产品ID').count()).toBe(1)
  await merchant.tap('下架')
  await merchant.expectNoText('新磨豆浆')
  await buyer.relaunch('pages/merchant/commodity/commodity', { id: product.id })
  await buyer.expectText('商品已下架')
})

test('shows the merchant the delivery address even if an older order has no copy of the address', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/order/Order-details', { id: 5305 })
  await merchant.expectText('青禾县桑溪镇书院街 8 号教师楼(书院里)')
})

test('shows both the merchant and the buyer that a return was refused', async () => {
  const merchant = await openPhone({ as: '周德海' })
  // Refusing a return moves the order from the list of status 6 to the list of status 9, so the
  // card has to leave the first list and show up in the second.
  await merchant.openPage('pages/appmerchant/index/order/order-state', { status: 6 })
  await findOrderCard(merchant, '胚芽米').getByText('拒绝退货').tap()
  await merchant.expectText('已拒绝')
  await findOrderCard(merchant, '胚芽米').waitFor({ state: 'hidden' })
  await merchant.relaunch('pages/appmerchant/index/order/order-state', { status: 9 })
  await merchant.expectText('胚芽米')
  // The tab of the current status is visible on the screen, although there are many tabs.
  const refusedReturnsTab = (await merchant.page.getByRole('tab', { name: '拒绝退货' }).boundingBox())!
  const screenWidth = 375
  // The right edge counts, not just the start: a tab at 300 with a width of 70 ends at 370 and
  // passes, while one at 320 ends at 390 and fails.
  expect(refusedReturnsTab.x + refusedReturnsTab.width).toBeLessThanOrEqual(screenWidth)

  const buyer = await openPhone({ as: '何老师' })
  await buyer.openPage('pages/my/order/order_detail', { id: 5306 })
  await buyer.expectText('商家拒绝退货')
})

test('keeps the tracking number of the next order when the reply for the previous order is late', async () => {
  const paidOrders = getOrdersSoldBy(findShopById(11)!).filter(({ order_type }) => order_type === 1)
  // The test needs two orders that can be shipped, one for each tracking number, whatever their
  // status in the sample data is.
  for (const order of paidOrders.slice(0, 2)) order.status = 2
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/order/order-state', { status: 2 })
  const [shipButtons, dialog] = [
    merchant.topPage.getByRole('button', { name: '确认发货' }),
    merchant.page.getByRole('dialog'),
  ]
  const trackingNumberField = '请输入物流公司和单号'
  await shipButtons.first().tap()
  await merchant.fillIn(trackingNumberField, '中通 ZT1')
  // From here on the replies are held back, so the dialog of the first order can be closed, and
  // that of the second opened, before the app learns that the first shipment was saved.
  await merchant.holdResponses()
  await dialog.getByText('确认发货').tap()
  await dialog.getByText('取消').tap()
  await dialog.waitFor({ state: 'hidden' })
  await shipButtons.nth(1).tap()
  await merchant.fillIn(trackingNumberField, '中通 ZT2')
  // The reply for the first order arrives while the dialog belongs to the second. It must neither
  // close this dialog nor clear its field.
  await merchant.deliverResponses()
  await expect.poll(() => shipButtons.count()).toBeLessThan(paidOrders.length)
  expect(await merchant.page.getByPlaceholder(trackingNumberField).inputValue()).toBe('中通 ZT2')
  await dialog.getByText('确认发货').tap()
  await dialog.waitFor({ state: 'hidden' })
  const shipmentRequests = receivedRequests
    .filter(({ path }) => path === '/api/order/OrderEditor')
    .map(({ fields }) => fields)
  // The first number is sent although its dialog was cancelled, because the cancellation came
  // after the confirmation. Each number must be sent once, in this order.
  expect(shipmentRequests.map(({ logistics_data }) => logistics_data)).toEqual(['中通 ZT1', '中通 ZT2'])
})

test('opens no other order if a merchant taps 同意退货 twice', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/order/order-state')
  await phone.tap('用户退货')
  const returnButtons = phone.topPage.getByRole('button', { name: '同意退货' })
  // With a single return, no other order could move into the place of the first one, and the
  // second tap would have nothing wrong to hit.
  await expect.poll(() => returnButtons.count()).toBeGreaterThan(1)
  await phone.tapRepeatedly(returnButtons.first(), { pause: 250 })
  await phone.expectText('已同意')
  await phone.waitUntilLoaded()
  // A second tap that landed on an order card would have left the list for the details of that
  // order.
  await phone.expectPage('pages/appmerchant/index/order/order-state')
})
