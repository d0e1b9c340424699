import { expect, test } from 'vitest'
import { receivedRequests } from '../server/faults.ts'
import { callApi } from '../server/testing.ts'
import { pickupCards } from '../server/data/coupons.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { openPhone } from './browser.ts'

const sent = (method: string) => receivedRequests.filter(({ path }) => path.endsWith(`/${method}`))

test('a voucher of the city is reserved, drawn once a day, and there again at the next visit', async () => {
  const phone = await openPhone({ as: '赵大勇' })
  // The campaign was in 2021.
  await phone.page.clock.install({ time: new Date('2021-05-01T21:00:00') })
  await phone.open('pages/getcoupon/lottery')
  await phone.sees('您没有预约本次活动')

  await phone.open('pages/getcoupon/subscribe')
  await phone.page.evaluate(() => window.lumaro.setLocation(104, 30, { city: '成都市' }))
  await phone.open('pages/userModule/discountCoupon/nextActive')
  await phone.tap('立即预约')
  await phone.sees('请在重庆市内预约消费券')
  expect(sent('upSubscribeEnd')).toEqual([])
  await phone.page.evaluate(() => window.lumaro.setLocation(106, 29))

  await phone.open('pages/getcoupon/subscribe')
  await phone.tap('立即预约')
  await phone.tap('中餐')
  await phone.tap('预约')
  await phone.tap('我知道了')
  await phone.sees('您已预约')
  expect(sent('upSubscribeEnd').map(({ fields }) => fields.consume_typeid)).toEqual([1])

  await phone.open('pages/getcoupon/lottery')
  await phone.tap('立即开奖')
  await phone.page.clock.runFor(10_000)
  await phone.tap('立即领取')
  await phone.sees('恭喜您已获得')
  await phone.open('pages/getcoupon/subscribe')
  await phone.open('pages/getcoupon/lottery')
  await phone.sees('恭喜您已获得')
})

test('vouchers are drawn from 6 to 22 o’clock, once a day with each phone', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.page.clock.install({ time: new Date('2021-05-02T05:59:00') })
  for (const [time, says] of [
    ['05:59', '每日维护'],
    ['06:00', '立即开奖'],
    ['21:59', '立即开奖'],
    ['22:00', '每日维护'],
  ] as const) {
    await phone.page.clock.setSystemTime(new Date(`2021-05-02T${time}:00`))
    await phone.relaunch('pages/getcoupon/lottery')
    await phone.sees(says)
  }
  await phone.page.clock.setSystemTime(new Date('2021-05-02T12:00:00'))
  await phone.page.evaluate(() => localStorage.setItem('5-2', '1'))
  await phone.relaunch('pages/getcoupon/lottery')
  await phone.tap('立即开奖')
  await phone.sees('今日已经开过奖了')
})

test('who reserves a pickup card by phone number alone gets an account, and what the card holds', async () => {
  const guest = await openPhone()
  await guest.open('pages/userModule/gift/newAppointment')
  const password = /默认密码(\S+)，/.exec(
    await guest
      .the(/默认密码/)
      .first()
      .innerText(),
  )![1]
  await guest.type('请输入手机号一键快捷注册', '13912345678')
  for (let taps = 0; taps < 3; taps++) await guest.tap('立即预约')
  await guest.isAt('pages/publicPage/web')
  expect(sent('subscribeFromBatchIdNoToken')).toHaveLength(1)

  await guest.open('pages/userModule/gift/newAppointment1')
  await guest.type('请输入手机号立即开奖', '16612345678')
  await guest.tap('立即开奖')
  await guest.sees('请正确输入手机号')
  await guest.type('请输入手机号立即开奖', '13912345678')
  await guest.tap('立即开奖')
  await guest.sees('元(提货卡)')
  await guest.tap('开心收下')
  await guest.isAt('pages/publicPage/web')
  expect(await callApi('/api/user/login', { mobile: '13912345678', password })).toMatchObject({ code: 1 })
  expect(pickupCards.filter(({ user_id }) => user_id === findPersonByMobile('13912345678')!.id)).toHaveLength(1)
})

test('a reserved pickup card is drawn and taken in the app', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.open('pages/userModule/gift/appointment1')
  await phone.tap('去预约')
  await phone.tap('立即预约')
  await phone.tap('已预约')
  await phone.tap('返回')
  await phone.tap('立即开奖')
  await phone.sees('元(提货卡)')
  await phone.tap('开心收下')
  await phone.tap('查看奖品')
  await phone.sees('已领取')
})

test('an exchange code waits for the login, and is not sent again after it was redeemed', async () => {
  const phone = await openPhone()
  await phone.open('pages/coupon', { code: 'HUAISHU88' })
  await phone.sees('您还未登录')
  await phone.isAt('pages/login/login')
  expect(sent('duihuancode')).toEqual([])

  const owner = await openPhone({ as: '林小满' })
  await owner.open('pages/coupon', { code: 'HUAISHU88' })
  await owner.tap('去使用')
  await owner.isAt('pages/my/discount_conpon/discount_conpon')
  await owner.page.goBack()
  await owner.sees('绑定成功')
  expect(sent('duihuancode')).toHaveLength(1)
})
