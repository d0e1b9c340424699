import { expect, test } from 'vitest'
import { openPhone, type Phone } from './browser.ts'

/** Pays what stands at the cashier's, and comes back to the orders. */
async function payFee(phone: Phone, kind: string) {
  await phone.isAt('pages/pay/vxPay')
  await phone.sees(kind)
  await phone.tap('勾选代表您阅读并同意')
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.sees('token')
  await phone.tap('支付')
  await phone.sees('支付成功')
  await phone.tap('返回')
}

test('a driver takes an order and agrees with the shipper, who sees the load and pays', async () => {
  const driver = await openPhone({ as: '赵大勇' })
  await driver.open('pages/my/driverorder/driverorderJD')
  await driver.tap('桑溪镇一季稻')
  await driver.isAt('pages/my/driverorder/driverorderdetail')
  await driver.sees('138****0002')
  await driver.tap('立即接单')
  await payFee(driver, '物流服务费')
  await driver.isAt('pages/my/driverorder/driverorderdetail')
  await driver.sees('13800000002')

  const shipper = await openPhone({ as: '周德海' })
  await shipper.open('pages/appmerchant/index/order/order-list')
  await shipper.tap('待确认')
  const agreed = shipper.page.locator('.page:not(.away) .lm-card', { hasText: '东侧卸货口' })
  await expect.poll(() => agreed.count()).toBe(2)
  await agreed.filter({ hasText: '480' }).getByText('修改技术服务费和运费').tap()
  await shipper.type('运费(元)', '500')
  await shipper.tap('确定')
  await shipper.sees('修改成功')

  await driver.open('pages/my/driverorder/freightDriver')
  await driver.tap('待确认')
  const mine = driver.page.locator('.page:not(.away) .lm-card', { hasText: '500' })
  await mine.getByText('确认运费').tap()
  await mine.waitFor({ state: 'hidden' })
  await driver.tap('待收货')
  await mine.getByText('上传图片或视频').tap()
  await driver.type('请输入备注', '装好了，出发')
  await driver.tap('上传')
  await driver.sees('上传成功')

  await shipper.tap('待收货')
  const sent = shipper.page.locator('.page:not(.away) .lm-card', { hasText: '500' })
  await sent.getByText('查看上传记录').tap()
  await shipper.sees('备注：装好了，出发')
  await shipper.tap('返回')
  await sent.getByText('支付运费').tap()
  await payFee(shipper, '运费')
  await shipper.isAt('pages/appmerchant/index/order/order-list')
  await sent.getByText('(已支付)').waitFor()
  expect(await sent.getByText('支付运费').count()).toBe(0)
})
