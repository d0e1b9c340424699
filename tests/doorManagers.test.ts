import { expect, test } from 'vitest'
import { doorOrders } from '../server/data/doorOrders.ts'
import { getPicturePath } from '../server/pictures/paths.ts'
import { DoorState } from '../src/records/doorState.ts'
import { openPhone } from './browser.ts'

test('lets a factory manager check the daily figures, set an order’s final payment, approve the order and print a statement', async () => {
  const phone = await openPhone({ as: '沈国梁' })
  await phone.openPage('pages/doorDupplyChain/buyWood/my', { merchantId: 3446, shangjia: 3446 })
  await phone.tap('管理人员')
  await phone.expectPage('pages/doorDupplyChain/sellWood/my')
  await phone.expectText('桑溪木门厂')
  await phone.expectText('5,160')
  await phone.tap('今日尾款')
  await phone.tap('返回')

  // The order also contains the dealer's note and a photo. The buyer has chosen the region from a list.
  const order = doorOrders.find(({ id }) => id === 91001)!
  const notePhoto = getPicturePath('memo', 'sand')
  order.order_message_img = [notePhoto]
  order.address_data = { nickname: '万师傅', address: '重庆市/市辖区/青禾县/石桥镇', detailed_address: '木器巷 9 号' }
  await phone.tap('审核')
  await phone.tap('去审核')
  await phone.expectPage('pages/doorDupplyChain/sellWood/shenheDetail')
  await phone.expectText('门套要加厚')
  await phone.topPage.locator(`img[src*="${notePhoto}"]`).waitFor()
  await phone.expectText('重庆市青禾县石桥镇木器巷 9 号')
  await phone.tap('审核通过')
  await phone.expectText('请选择发货地址')
  await phone.tap('发货地址')
  await phone.tap('青禾县物流园 6 号库')
  await phone.tap('确认')
  await phone.tap('尾款')
  await phone.page.getByPlaceholder('请输入金额').fill('2300.456')
  await phone.tap('确认')
  await phone.expectText('3332')
  // Another manager changes the shipping fee. The form must show the new fee when the first manager returns to the app.
  order.use_postage = '95.00'
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectText('¥95.00')
  await phone.tap('审核通过')
  await phone.expectPage('pages/doorDupplyChain/sellWood/shenhe')
  await phone.expectNoText('去审核')
  expect(order).toMatchObject({
    status: DoorState.depositDue,
    approved: true,
    merchant_address: '青禾县物流园 6 号库',
    use_deposit: '1032.00',
    use_small_balance: '2300.46',
    use_postage: '95.00',
    use_price: '3332.46',
  })
  // The dealer who has requested the order now sees the amount that the manager has set.
  const dealer = await openPhone({ as: '梁永和' })
  await dealer.openPage('pages/doorDupplyChain/buyWood/orderList', { merchantId: 3446, shangjia: 3446, current: 1 })
  await dealer.expectText('已审核')
  await dealer.expectText('¥3332.46')
  const paymentPage = 'pages/doorDupplyChain/buyWood/shenheOrderDetail'
  await dealer.openPage(paymentPage, { id: order.requestId, type: 1, isCreate: 1 })
  await dealer.expectText('¥3332.46')

  await phone.tap('首页')
  await phone.tap('打印对账单')
  await phone.expectText('沈国梁')
  await phone.tap('打印')
  await phone.expectText('已打印')
  await phone.tap('返回')
  await phone.tap('补打对账单')
  await phone.expectText('4笔')
  // The pages of the manager's tab bar replace each other, so going back once leaves all of them.
  await phone.tap('返回')
  await phone.tap('返回')
  await phone.expectPage('pages/doorDupplyChain/buyWood/my')
})
