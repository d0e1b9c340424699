import { expect, test } from 'vitest'
import { platformDevices } from '../server/areas/city/smartHome.ts'
import { endSessions } from '../server/sessions.ts'
import { openPhone } from './browser.ts'

test('a device is added by its number, switched, and taken out again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/zererErav/apcosNav')
  await phone.sees('在线')
  await phone.sees('离线')
  await phone.tap('添加设备')
  await phone.type('设备ID', 'QH1')
  await phone.tap('确定')
  await phone.sees('请选择设备类型')
  await phone.page.locator('.sheet').getByText('智能燃气泄漏传感器').tap()
  await phone.tap('确定')
  await phone.sees('serial_num未注册')
  await phone.type('设备ID', 'QH20261201000303')
  await phone.tap('确定')
  await phone.sees('添加成功')
  await phone.tap('关闭')
  await phone.page.locator('.devices').getByText('智能燃气泄漏传感器').tap()
  await phone.sees('98CC4D000303')
  await phone.misses('设备开关')
  await phone.tap('删除设备')
  await phone.isAt('pages/zererErav/apcosNav')
  await phone.page.locator('.devices').getByText('智能燃气泄漏传感器').waitFor({ state: 'hidden' })

  await phone.tap('曼顿S3空气开关')
  const records = phone.top.locator('.lm-row', { hasText: '关闭了' })
  await records.first().waitFor()
  expect(await records.count()).toBe(1)
  // What the platform hasn't confirmed doesn't stand in the log.
  await phone.lose()
  await phone.page.getByRole('switch').tap()
  await phone.sees('没有收到答复，看看设备有没有动')
  await phone.release()
  expect(await records.count()).toBe(1)
  await phone.page.getByRole('switch').evaluate(async (button: HTMLElement) => {
    button.click()
    await new Promise((done) => setTimeout(done, 250))
    button.click()
  })
  await expect.poll(() => records.count()).toBe(2)
  expect(platformDevices[0]!.on).toBe(false)
})

test('the number of devices is that of the list, and comes back with a login that has ended', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/zererErav/apcosNav')
  await phone.sees('离线')
  // The answer about the first of two kinds comes last.
  let goOn = () => {}
  const answered = new Promise<void>((done) => (goOn = done))
  await phone.page.route('**/api/Apcos/ApcosList', (route) => answered.then(() => route.continue()), { times: 1 })
  await phone.tap('烟雾报警')
  await phone.tap('全部')
  await phone.sees('曼顿S3空气开关')
  goOn()
  await phone.settles()
  await phone.tap('我的')
  await phone.sees('设备数量：2')

  endSessions(101)
  await phone.tap('报警记录')
  await phone.tap('去登录')
  await phone.signIn('13800000001')
  await phone.sees('共1条')
  await phone.page.goBack()
  await phone.sees('设备数量：2')

  await phone.tap('我的家')
  // Each device reads 离线 until the platform has answered, and that answer would end the login before the tap does.
  await phone.sees('在线')
  await phone.settles()
  await phone.tapAfter(() => endSessions(101), '曼顿S3空气开关')
  await phone.signIn('13800000001')
  await phone.isAt('pages/zererErav/deviceInfo')
  await phone.sees('打开了曼顿S3空气开关')
})
