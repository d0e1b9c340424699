import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { providerBills } from '../server/data/providers.ts'
import { openPhone } from './browser.ts'

test('a service provider answers each bill once', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/appmerchant/cooperation/serviceProviders')
  await phone.tap('账单明细')
  await phone.tap('确认')
  await phone.tap('再想想')
  expect(providerBills[0]!.status).toBe(1)
  await phone.tap('确认')
  await phone.tap('确认账单')
  await phone.sees('账单已确认')
  expect(await phone.page.getByText('已确认', { exact: true }).count()).toBe(3)

  // The first one that can still be answered is the next now.
  await phone.tap('金额有误')
  await phone.page.locator('.van-dialog').getByText('金额有误').tap()
  await phone.sees('已提交，客服会联系您')
  await phone.tap('确认')
  await phone.sees('你已经提交过了')
  expect(providerBills.slice(0, 2).map(({ status }) => status)).toEqual([2, 3])
})

test('nobody else sees the centre of service providers', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.start()
  // He may be led back before anybody could see that the page was there.
  await phone.page.evaluate(() => (location.hash = '/pages/appmerchant/cooperation/serviceProviders'))
  await phone.sees('您还不是服务商')
  await phone.isAt('pages/tabBar/index/index')
})

test('the poster names the phone number to call, also where the account has a sign before it', async () => {
  const phone = await openPhone({ as: '周德海' })
  for (const account of ['13800000002', 'F13800000002']) {
    await phone.relaunch('pages/appmerchant/cooperation/promoteInfo', { phone: account })
    await phone.page.getByAltText('咨询电话:13800000002').waitFor()
  }
})

test('a merchant who has forgotten his password sets another one and is signed in', async () => {
  const phone = await openPhone()
  await phone.open('pages/appmerchant/Sign/landing')
  await phone.tap('忘记密码')
  await phone.isAt('pages/appmerchant/Sign/r-pass')
  await phone.type('请输入手机号码', '13800000002')
  await phone.tap('获取')
  await phone.sees('发送成功')
  await phone.type('请输入验证码', findLastSms('13800000002')!.code)
  await phone.type('请输入密码', 'oldtree88')
  await phone.type('请再次输入密码', 'oldtree8')
  await phone.tap('我已同意并阅读')
  await phone.tap('确认并登录')
  await phone.sees('两次密码不一致')
  await phone.type('请再次输入密码', 'oldtree88')
  await phone.tap('确认并登录')
  await phone.isAt('pages/appmerchant/index/index3')
  await phone.sees('周德海')
})
