/*
 * Drives the app through the visible text of its buttons and messages, and covers bill handling,
 * access to the provider page, the poster and a password reset. The tests import the server's
 * data, so they can compare what the page shows with the stored bill status and read the SMS code
 * that was just sent.
 */
import { expect, test } from 'vitest'
import { confirmed, disputed, providerBills, unconfirmed } from '../server/data/providers.ts'
import { findLastSms } from '../server/sms.ts'
import { openPhone } from './browser.ts'

test('lets a service provider either confirm or dispute each bill', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/cooperation/serviceProviders')
  await phone.tap('账单明细')
  await phone.tap('确认')
  await phone.tap('再想想')
  // Backing out of the dialog must leave the bill untouched.
  expect(providerBills[0]!.status).toBe(unconfirmed)
  await phone.tap('确认')
  await phone.tap('确认账单')
  await phone.expectText('账单已确认')
  // The exact match leaves out the message 账单已确认, which contains the same word and would raise the
  // count.
  expect(await phone.page.getByText('已确认', { exact: true }).count()).toBe(3)

  // The next bill is now the first one with buttons.
  await phone.tap('金额有误')
  // The button on the bill and the one in the dialog share this text, so the search is limited to
  // the dialog.
  await phone.page.locator('.van-dialog').getByText('金额有误').tap()
  await phone.expectText('已提交，客服会联系您')
  // This bill is already disputed, so confirming it must be refused and its status must stay
  // disputed.
  await phone.tap('确认')
  await phone.expectText('你已经提交过了')
  expect(providerBills.slice(0, 2).map(({ status }) => status)).toEqual([confirmed, disputed])
})

test('sends users who aren’t service providers from the service provider page to the home tab', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.startApp()
  // Don't wait for the page to open, because the app may leave it before the test can see it.
  await phone.page.evaluate(() => (location.hash = '/pages/appmerchant/cooperation/serviceProviders'))
  await phone.expectText('您还不是服务商')
  await phone.expectPage('pages/tabBar/index/index')
})

test('shows a service provider’s phone number on the poster, without the letter that some account names begin with', async () => {
  const phone = await openPhone({ as: '周德海' })
  for (const accountName of ['13800000002', 'F13800000002']) {
    await phone.relaunch('pages/appmerchant/cooperation/promoteInfo', { phone: accountName })
    await phone.page.getByAltText('咨询电话:13800000002').waitFor()
  }
})

test('logs a merchant in after a password reset', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/appmerchant/Sign/landing')
  await phone.tap('忘记密码')
  await phone.expectPage('pages/appmerchant/Sign/r-pass')
  await phone.fillIn('请输入手机号码', '13800000002')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('请输入验证码', findLastSms('13800000002')!.code)
  await phone.fillIn('请输入密码', 'oldtree88')
  await phone.fillIn('请再次输入密码', 'oldtree8')
  await phone.tap('我已同意并阅读')
  await phone.tap('确认并登录')
  await phone.expectText('两次密码不一致')
  await phone.fillIn('请再次输入密码', 'oldtree88')
  // The agreement isn't tapped again, because the form keeps it after the failed attempt.
  await phone.tap('确认并登录')
  await phone.expectPage('pages/appmerchant/index/index3')
  await phone.expectText('周德海')
})
