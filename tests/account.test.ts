import { expect, test } from 'vitest'
import { findLastSms } from '../server/sms.ts'
import { findPersonById, findPersonByMobile } from '../server/data/people.ts'
import { openPhone } from './browser.ts'
import { samples } from './samples.ts'

const codeFor = (mobile: string) => findLastSms(mobile)!.code

test('who has no payment password yet is led to it when he pays by balance, and comes back to pay', async () => {
  const me = findPersonByMobile('13800000006')!
  const phone = await openPhone({ as: me.mobile })
  const typePin = async () => {
    for (const digit of '246810') await phone.tap(digit)
  }
  const order = 'pages/third_goods/confirm_order/confirm_order'
  await phone.open(order, samples[order])
  await phone.tap('立即下单')
  await phone.tap(/余额¥/)
  await phone.isAt('pages/my/set/paypasd/paypasd')
  await phone.page.getByPlaceholder('请输入支付密码').tap()
  await typePin()
  await phone.tap('完成')
  await phone.tap('获取')
  await phone.sees('发送成功')
  await phone.type('请输入验证码', codeFor(me.mobile))
  await phone.tap('确认修改')
  await phone.isAt(order)
  await phone.tap(/余额¥/)
  await phone.sees('请输入支付密码')
  const before = me.cents
  await typePin()
  await phone.sees('支付成功')
  expect(me.cents).toBeLessThan(before)
})

test('the phone number that is saved is the one whose code was typed, whatever is typed meanwhile', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/my/set/setphone/setphone')
  await phone.type('请输入手机号', '13900000001')
  await phone.tap('获取')
  await phone.sees('发送成功')
  await phone.type('请输入验证码', codeFor('13900000001'))
  await phone.hold()
  await phone.tap('确认修改')
  await phone.type('请输入手机号', '13900000002')
  await phone.release()
  await phone.sees('修改成功')
  expect(findPersonById(101)!.mobile).toBe('13900000001')
})
