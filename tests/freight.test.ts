import { expect, test } from 'vitest'
import { fees } from '../server/data/fees.ts'
import { freightOrders } from '../server/data/freight.ts'
import { drivers } from '../server/data/freightPeople.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { freightAgreeing, freightOffered, freightSigned, freightUnderWay } from '../src/records/freight.ts'
import { choosePicture, openPhone, startPictureUpload, type Phone } from './browser.ts'

/** Pays the fee on the open payment page, and goes back to the previous page. */
async function payFee(phone: Phone, feeName: string, amount: string) {
  await phone.expectPage('pages/pay/vxPay')
  await phone.expectText(feeName)
  await phone.expectText(amount)
  await phone.tap('勾选代表您阅读并同意')
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.expectText('token')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  await phone.tap('返回')
}

test('lets a driver take an order and record the route, and the shipper pay, follow the delivery and review it', async () => {
  // The driver has changed the phone number since the application.
  drivers[0]!.phone = '13900000099'
  const driver = await openPhone({ as: '赵大勇' })
  // The order appears before the driver's own profile, because another driver could take the order in the meantime.
  let sendProfile = () => {}
  setFault({ path: '/api/door/staffInfo', delay: new Promise<void>((resolve) => (sendProfile = resolve)) })
  await driver.openPage('pages/my/driverorder/driverorderJD')
  await driver.tap('桑溪镇一季稻')
  await driver.expectPage('pages/my/driverorder/driverorderdetail')
  await driver.expectText('13800000002')
  await driver.tap('立即接单')
  await driver.expectPage('pages/pay/vxPay')
  sendProfile()
  await driver.expectText('¥20.00')
  await driver.tap('立即支付')
  await driver.expectText('请阅读并同意协议')
  await driver.expectNoText('微信')
  await driver.page.goBack()
  // The driver hasn't paid the service fee yet, but the page mustn't hide the phone number that it has already shown.
  await driver.expectText('物流服务费支付')
  await driver.expectText('13800000002')
  // The order also stays reserved for the driver if the driver opens it from the list of own orders.
  await driver.openPage('pages/my/driverorder/freightDriver', { status: freightOffered })
  await driver.tap('桑溪镇一季稻')
  await driver.expectPage('pages/my/driverorder/driverorderdetail')
  await driver.tap('物流服务费支付')
  await payFee(driver, '物流服务费', '¥20.00')
  await driver.expectPage('pages/my/driverorder/driverorderdetail')
  await driver.expectText('13800000002')

  // The shipper changes the freight price.
  const shipper = await openPhone({ as: '周德海' })
  await shipper.openPage('pages/appmerchant/index/order/order-list')
  await shipper.tap('待确认')
  const unconfirmedOrders = shipper.topPage.locator('.lm-card', { hasText: '东侧卸货口' })
  await expect.poll(() => unconfirmedOrders.count()).toBe(2)
  await unconfirmedOrders.filter({ hasText: '480' }).getByText('修改技术服务费和运费').tap()
  // The sheet contains the current prices, so that the shipper can change just one of them.
  await expect.poll(() => shipper.page.getByLabel('技术服务费(元)').inputValue()).toBe('24')
  await shipper.fillIn('运费(元)', '500')
  await shipper.fillIn('技术服务费(元)', '36.5')
  await shipper.tap('保存')
  await shipper.expectText('修改成功')

  // The driver confirms the new price, and uploads a photo of the cargo.
  await driver.openPage('pages/my/driverorder/freightDriver')
  await driver.tap('待确认')
  const driverCard = driver.topPage.locator('.lm-card', { hasText: '500' })
  await driverCard.getByText('确认运费').tap()
  await driverCard.waitFor({ state: 'hidden' })
  await driver.tap('待收货')
  await driverCard.getByText('上传图片或视频').tap()
  await driver.fillIn('请输入备注', '装好了，出发')
  await choosePicture(driver, '添加图片')
  await driver.page.locator('.van-popup').getByRole('button', { name: '删除' }).waitFor()
  await driver.tap('上传')
  await driver.expectText('上传成功')

  // The shipper sees the photo, and pays the freight price and the service fee.
  await shipper.tap('待收货')
  const shipperCard = shipper.topPage.locator('.lm-card', { hasText: '500' })
  // The app tries twice before it shows the error message.
  setFault({ path: '/api/door/zizhuOrderLog', refuse: '系统繁忙', times: 2 })
  await shipperCard.getByText('查看上传记录').tap()
  await shipper.tap('重试')
  await shipper.expectText('备注：装好了，出发')
  await shipper.tap('返回')
  for (const [button, feeName, amount] of [
    ['支付运费', '运费', '¥500.00'],
    ['支付技术服务费', '技术服务费', '¥36.50'],
  ] as const) {
    await shipperCard.getByText(button).tap()
    await payFee(shipper, feeName, amount)
    await shipper.expectPage('pages/appmerchant/index/order/order-list')
    await shipperCard.getByText(button).waitFor({ state: 'hidden' })
  }
  expect(await shipperCard.getByText('(已支付)').count()).toBe(2)

  // The driver records the route.
  await driverCard.getByText('开始录轨迹').tap()
  await driver.expectPage('pages/my/driverorder/trajectories')
  await driver.tap('开始录轨迹')
  const startMarker = driver.topPage.locator('.map .i-flag-fill')
  await startMarker.waitFor()
  // Restart the app, as if the phone had closed it on the way.
  await driver.page.reload()
  await startMarker.waitFor()
  await driver.tap('继续录轨迹')
  await driver.topPage.locator('.map .i-map-pin-fill').first().waitFor()
  await driver.tap('结束轨迹')
  await driver.expectText('轨迹已保存')

  // After the delivery, the shipper looks at the route and reviews the driver.
  await shipper.tap('已签收')
  const signedOrder = shipper.topPage.locator('.lm-card', { hasText: '500' })
  const reloadAndCountSignedOrders = async () => {
    await shipper.tap('待收货')
    await shipper.tap('已签收')
    await shipper.waitUntilLoaded()
    return signedOrder.count()
  }
  await expect.poll(reloadAndCountSignedOrders, { timeout: 15_000 }).toBe(1)
  await signedOrder.getByText('详情').tap()
  await shipper.tap('点击查看')
  await shipper.expectText('结束记录时间')
  await shipper.topPage.locator('.map .i-flag-checkered-fill').waitFor()
  await shipper.page.goBack()
  await shipper.tap('评价')
  await shipper.page.locator('.van-rate__item').nth(3).tap()
  await shipper.fillIn('请输入评价', '准时，货也没湿')
  await shipper.page.locator('.van-popup').getByRole('button', { name: '评价' }).tap()
  await shipper.expectText('评价：准时，货也没湿')
  await shipper.expectNoText('此次服务满意吗')
})

test('asks a driver to check the price again if the shipper has just changed it', async () => {
  const driver = await openPhone({ as: '赵大勇' })
  await driver.openPage('pages/my/driverorder/freightDriver', { status: freightAgreeing })
  await driver.expectText(/520/)
  const order = freightOrders.find(({ status }) => status === freightAgreeing)!
  for (const [changedPrice, amount] of [
    ['shiji_postage', '400.00'],
    ['jishufei', '61.50'],
  ] as const) {
    order[changedPrice] = amount
    await driver.tap('确认运费')
    await driver.expectText('运费或技术服务费已变更，请核对后确认')
    await driver.expectText(new RegExp(amount))
    await driver.expectNoText('运费或技术服务费已变更，请核对后确认')
  }
  expect(receivedRequests.filter(({ path }) => path.endsWith('/sjQueren'))).toEqual([])
  await driver.tap('确认运费')
  await driver.expectText('确认成功')
})

test('tells the shipper that a colleague has already paid the freight costs, and leaves the payment page', async () => {
  const shipper = await openPhone({ as: '周德海' })
  await shipper.openPage('pages/tabBar/my/my')
  await shipper.openPage('pages/pay/vxPay', { orderId: 6013, type: 3 })
  await shipper.tap('勾选代表您阅读并同意')
  await shipper.tap('立即支付')
  await shipper.expectText('微信')
  fees.find(({ id }) => id === 6013)!.status = 2
  await shipper.tap('微信')
  await shipper.expectText('订单已支付')
  await shipper.expectPage('pages/tabBar/my/my')
})

test('keeps the pictures and notes of two deliveries apart, even if an upload or a response arrives late', async () => {
  const driver = await openPhone({ as: '赵大勇' })
  await driver.openPage('pages/my/driverorder/freightDriver', { status: freightUnderWay })
  const sheet = driver.page.locator('.van-popup', { hasText: '上传图片或视频' })
  const openSheet = async (cargo: string) => {
    await driver.topPage.locator('.lm-card', { hasText: cargo }).getByText('上传图片或视频').tap()
    await sheet.waitFor()
  }
  const closeSheet = async () => {
    await driver.tap('取消')
    await sheet.waitFor({ state: 'hidden' })
  }
  /** Runs the given steps, and delays the response to a request until they are finished. */
  async function delayResponseUntilAfter(path: string, runSteps: () => Promise<void>) {
    let endDelay = () => {}
    setFault({ path, delay: new Promise<void>((resolve) => (endDelay = resolve)) })
    await runSteps()
    const response = driver.page.waitForResponse(`**${path}`)
    endDelay()
    await response
    setFault({ path })
  }

  await openSheet('牛栏门')
  await choosePicture(driver, '添加图片')
  await sheet.getByRole('button', { name: '删除' }).waitFor()
  await delayResponseUntilAfter('/upload', async () => {
    await startPictureUpload(driver, '添加图片')
    await closeSheet()
    await openSheet('烤漆静音门')
  })
  await driver.waitUntilLoaded()
  expect(await sheet.getByRole('button', { name: '删除' }).count()).toBe(0)

  await delayResponseUntilAfter('/api/door/zizhuOrderLogUp', async () => {
    await driver.tap('上传')
    await closeSheet()
    await openSheet('牛栏门')
    await driver.fillIn('请输入备注', '到了')
  })
  await driver.expectText('上传成功')
  await driver.page.waitForTimeout(500)
  expect(await driver.page.getByPlaceholder('请输入备注').filter({ visible: true }).inputValue()).toBe('到了')

  // The recipient signs for the delivery while the driver is taking photos in another app.
  freightOrders.find(({ goods_name }) => goods_name?.includes('牛栏门'))!.status = freightSigned
  await driver.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await driver.topPage.locator('.lm-card', { hasText: '牛栏门' }).waitFor({ state: 'hidden' })
  await driver.tap('上传')
  await driver.expectText('上传成功')
})
