/*
 * Operates smart home devices through the app and compares the screen with the state that the
 * server keeps for them. The second half of the first test and the whole second test depend on
 * timing: they hold back, drop or delay requests and replies, or end the login on the server at a
 * chosen moment. The order of these steps is what creates each case, so it must be kept.
 */
import { expect, test } from 'vitest'
import { platformDevices } from '../server/areas/city/smartHome.ts'
import { endSessions } from '../server/sessions.ts'
import { openPhone } from './browser.ts'

test('adds a device by its ID, deletes the device, and switches off another device once after a double tap', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/zererErav/apcosNav')
  await phone.expectText('在线')
  await phone.expectText('离线')
  await phone.tap('添加设备')
  await phone.fillIn('设备ID', 'QH1')
  await phone.tap('确定')
  await phone.expectText('请选择设备类型')
  // The name of the device type appears both in this sheet and later in the list of devices, so
  // each search is limited to its own container.
  await phone.page.locator('.sheet').getByText('智能燃气泄漏传感器').tap()
  await phone.tap('确定')
  await phone.expectText('serial_num未注册')
  await phone.fillIn('设备ID', 'QH20261201000303')
  await phone.tap('确定')
  await phone.expectText('添加成功')
  await phone.tap('关闭')
  await phone.page.locator('.devices').getByText('智能燃气泄漏传感器').tap()
  await phone.expectText('98CC4D000303')
  await phone.expectNoText('设备开关')
  await phone.tap('删除设备')
  await phone.expectPage('pages/zererErav/apcosNav')
  await phone.page.locator('.devices').getByText('智能燃气泄漏传感器').waitFor({ state: 'hidden' })

  await phone.tap('曼顿S3空气开关')
  const logEntries = phone.topPage.locator('.lm-row', { hasText: '关闭了' })
  await logEntries.first().waitFor()
  // This is the baseline for the counts below: it stays at 1 after the lost reply and becomes 2
  // after the double tap.
  expect(await logEntries.count()).toBe(1)
  // The log doesn't contain actions that the device platform hasn't confirmed.
  await phone.dropResponses()
  await phone.page.getByRole('switch').tap()
  await phone.expectText('网络不太好，请查看设备是否已响应')
  await phone.deliverResponses()
  expect(await logEntries.count()).toBe(1)
  // Both clicks run inside the browser, so the pause between them stays close to 250 ms and
  // doesn't include the round trips of the test.
  await phone.page.getByRole('switch').evaluate(async (button: HTMLElement) => {
    button.click()
    await new Promise((resolve) => setTimeout(resolve, 250))
    button.click()
  })
  await expect.poll(() => logEntries.count()).toBe(2)
  // If the second click had counted as well, it would have switched the device on again.
  expect(platformDevices[0]!.isOn).toBe(false)
})

test('shows the correct number of devices after a late reply, and opens pages after an expired login was renewed', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/zererErav/apcosNav')
  await phone.expectText('离线')
  // Delay the reply for the first device type until the list of all devices has loaded.
  let deliverReply = () => {}
  const replyDelivery = new Promise<void>((resolve) => (deliverReply = resolve))
  // Only the first request is held. The one for all devices passes and is answered first, so the
  // late reply must not replace its number of devices.
  await phone.page.route('**/api/Apcos/ApcosList', (route) => replyDelivery.then(() => route.continue()), { times: 1 })
  await phone.tap('烟雾报警')
  await phone.tap('全部')
  await phone.expectText('曼顿S3空气开关')
  deliverReply()
  await phone.waitUntilLoaded()
  await phone.tap('我的')
  await phone.expectText('设备数量：2')

  endSessions(101)
  await phone.tap('报警记录')
  await phone.tap('去登录')
  await phone.signIn('13800000001')
  await phone.expectText('共1条')
  await phone.page.goBack()
  await phone.expectText('设备数量：2')

  // The login expires right before the user opens a device. A request of the device list reports this while the code of
  // the device's page is still loading.
  const sendStatusRequests = await phone.holdRequests('**/api/Apcos/checkOnline_s')
  const loadPageCode = await phone.holdRequests('**/assets/deviceInfo-*.js')
  await phone.tap('我的家')
  await phone.tapRightAfter(() => endSessions(101), '曼顿S3空气开关')
  // The order matters: the status reply has to report the expired login before the code of the
  // device's page is released. After signing in, the user must still end up on that page.
  sendStatusRequests()
  await phone.page.waitForResponse('**/api/Apcos/checkOnline_s')
  loadPageCode()
  await phone.signIn('13800000001')
  await phone.expectPage('pages/zererErav/deviceInfo')
  await phone.expectText('打开了曼顿S3空气开关')
})
