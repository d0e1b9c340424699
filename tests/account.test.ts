/*
 * Plays longer account tasks on a phone in the browser, and then compares the outcome with the
 * data of the local server. The server modules are imported directly, so a test can read an SMS
 * code, a balance or the received requests without going through a page. Each test opens its own
 * phone as a certain user, and has to wait for a visible reply before it reads server data that
 * depends on it.
 */
import { expect, test } from 'vitest'
import { findAddress } from '../server/data/addresses.ts'
import { findPersonById, findPersonByMobile } from '../server/data/people.ts'
import { receivedRequests } from '../server/faults.ts'
import { findLastSms } from '../server/sms.ts'
import { openPhone } from './browser.ts'
import { sampleQueries } from './samples.ts'

/**
 * Fails if the server has sent no SMS to this number, so call it only after the page has reported
 * that the code was sent.
 */
const getSmsCode = (mobile: string) => findLastSms(mobile)!.code

test('lets a buyer set a missing payment password in the middle of a payment, and then finish paying', async () => {
  // This is the server's own record, not a copy. Its `cents` changes with the payment, which the
  // last expectation relies on.
  const buyerWithoutPassword = findPersonByMobile('13800000006')!
  const phone = await openPhone({ as: buyerWithoutPassword.mobile })
  const typePaymentPassword = async () => {
    for (const digit of '246810') await phone.tap(digit)
  }
  const orderPage = 'pages/third_goods/confirm_order/confirm_order'
  await phone.openPage(orderPage, sampleQueries[orderPage])
  await phone.tap('立即下单')
  await phone.tap(/余额¥/)
  // Choosing the balance leads to the page for setting a password, because this buyer has none.
  // After the change, the same tap asks for the password instead.
  await phone.expectPage('pages/my/set/paypasd/paypasd')
  await phone.page.getByPlaceholder('请输入支付密码').tap()
  await typePaymentPassword()
  await phone.tap('完成')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('请输入验证码', getSmsCode(buyerWithoutPassword.mobile))
  await phone.tap('确认修改')
  await phone.expectPage(orderPage)
  await phone.tap(/余额¥/)
  await phone.expectText('请输入支付密码')
  // Copies the number now, because the record itself is about to change.
  const centsBeforePayment = buyerWithoutPassword.cents
  await typePaymentPassword()
  await phone.expectText('支付成功')
  expect(buyerWithoutPassword.cents).toBeLessThan(centsBeforePayment)
})

test('saves a new phone number only with the right SMS code, even if the user types another one before the server replies', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/my/set/setphone/setphone')
  await phone.fillIn('请输入手机号', '13900000001')
  await phone.tap('获取')
  await phone.expectText('发送成功')
  await phone.fillIn('请输入验证码', '1')
  await phone.tap('确认修改')
  await phone.expectText('验证码不对')
  // Gives a wrongly sent request time to arrive. Otherwise, the next check could pass just because
  // it ran too early.
  await phone.waitUntilLoaded()
  expect(receivedRequests.some(({ path }) => path === '/api/user/editInfo')).toBe(false)
  await phone.fillIn('请输入验证码', getSmsCode('13900000001'))
  // Keeps the reply back, so that the user can type another number while the request is under way.
  // The server must end up with the number from the moment of the tap, not with the later one.
  await phone.holdResponses()
  await phone.tap('确认修改')
  await phone.fillIn('请输入手机号', '13900000002')
  await phone.deliverResponses()
  await phone.expectText('修改成功')
  expect(findPersonById(101)!.mobile).toBe('13900000001')
})

test('saves the new place and its coordinates when the user changes the second of two addresses on the map', async () => {
  const phone = await openPhone({ as: '何老师' })
  // Copies the address before the change, so that the final comparison has the old values. It
  // proves that only the place, its coordinates and the area differ.
  const secondAddress = { ...findAddress(108, 6)! }
  await phone.openPage('pages/my/set/address/address_detail')
  // Both addresses have a button with this label, and the last one belongs to the second address.
  await phone.page.getByLabel('修改地址').last().tap()
  await phone.tap('地址')
  await phone.tap('南坡村村委会')
  await phone.tap('小区')
  await phone.tap('南坡新村')
  await phone.tap('确认')
  await phone.tap('确认保存')
  await phone.expectText('修改成功')
  expect(findAddress(108, 6)).toEqual({
    ...secondAddress,
    address: '重庆市青禾县南坡村',
    lng: 106.612,
    lat: 29.531,
    area: '南坡新村',
  })
})
