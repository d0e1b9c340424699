/*
 * Takes users through reserving, drawing and accepting vouchers and pickup cards, and through
 * redeeming a coupon code. What the app allows here depends on place, time and login, so the tests
 * move the phone's location and clock and check both sides of each limit. The server's recorded
 * requests and its data then show whether something was really sent or stored, and how often.
 */
import { expect, test } from 'vitest'
import { pickupCards } from '../server/data/coupons.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { callApi } from '../server/testing.ts'
import { openPhone } from './browser.ts'

/**
 * Matches the last part of the path, whatever comes before it: `duihuancode` finds
 * `/api/coupon/duihuancode`. The slash keeps out longer names that merely end in the same letters.
 */
const findRequests = (method: string) => receivedRequests.filter(({ path }) => path.endsWith(`/${method}`))

test('lets only users in the city reserve a voucher, and still shows a drawn voucher at the next visit', async () => {
  const phone = await openPhone({ as: '赵大勇' })
  // The campaign took place in 2021.
  await phone.page.clock.install({ time: new Date('2021-05-01T21:00:00') })
  await phone.openPage('pages/getcoupon/lottery')
  await phone.expectText('您没有预约本次活动')

  await phone.openPage('pages/getcoupon/subscribe')
  // The user is in another city.
  await phone.page.evaluate(() => window.lumaro.setLocation(104, 30, { city: '成都市' }))
  await phone.openPage('pages/userModule/discountCoupon/nextActive')
  await phone.tap('立即预约')
  await phone.expectText('请在重庆市内预约消费券')
  // The app itself has to turn the user away. An empty list shows that no reservation went to the
  // server.
  expect(findRequests('upSubscribeEnd')).toEqual([])
  // The user has come to the right city.
  await phone.page.evaluate(() => window.lumaro.setLocation(106, 29))

  await phone.openPage('pages/getcoupon/subscribe')
  await phone.tap('立即预约')
  await phone.tap('中餐')
  await phone.tap('预约')
  await phone.tap('我知道了')
  await phone.expectText('您已预约')
  expect(findRequests('upSubscribeEnd').map(({ fields }) => fields.consume_typeid)).toEqual([1])

  await phone.openPage('pages/getcoupon/lottery')
  // If the server refuses to return the result, the draw doesn't count, so the user can draw again on the same day.
  setFault({ path: '/api/consume_subscribe/lookSubscribeEnd', refuse: '系统忙', times: 1 })
  // The fault applies once. The first round therefore ends with the refusal, and the second, on
  // the same day, with the voucher.
  for (const expectedText of ['系统忙', '恭喜您已获得']) {
    await phone.tap('立即开奖')
    // Fires the timers of the next ten seconds without waiting for them. This needs the clock that
    // was installed before the first page opened.
    await phone.page.clock.runFor(10_000)
    await phone.tap('立即领取')
    await phone.expectText(expectedText)
  }
  // Leaves the draw and comes back, so that the voucher has to be shown by a new visit and not by
  // what is left of the old one.
  await phone.openPage('pages/getcoupon/subscribe')
  await phone.openPage('pages/getcoupon/lottery')
  await phone.expectText('恭喜您已获得')

  // The page below still knows the city from before, but has to say that the phone can't find its location now.
  await phone.page.evaluate(() => window.lumaro.loseLocation())
  await phone.page.goBack()
  await phone.expectText('获取定位失败,无法预约')
})

test('allows one voucher draw per phone and day, between 6:00 and 22:00', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.page.clock.install({ time: new Date('2021-05-02T05:59:00') })
  // If the draw is the first page of the app, the page has to wait until the app knows the current campaign.
  setFault({ path: '/api/consume_subscribe/getBatch', delay: 1000 })
  await phone.openPage('pages/getcoupon/lottery')
  await phone.expectText('每日维护')
  for (const [time, expectedText] of [
    ['05:59', '每日维护'],
    ['06:00', '立即开奖'],
    ['21:59', '立即开奖'],
    ['22:00', '每日维护'],
  ] as const) {
    // The relaunch makes the page read the new time from the start. The four times lie on both
    // sides of the limits: 6:00 already belongs to the opening hours, 22:00 no longer does.
    await phone.page.clock.setSystemTime(new Date(`2021-05-02T${time}:00`))
    await phone.relaunch('pages/getcoupon/lottery')
    await phone.expectText(expectedText)
  }
  // The loop ended at 22:00, when the page is closed. At noon only the earlier draw can be the
  // reason for a refusal.
  await phone.page.clock.setSystemTime(new Date('2021-05-02T12:00:00'))
  // The app stores the date of each voucher draw on this phone, in this case the 2nd of May.
  await phone.page.evaluate(() => localStorage.setItem('5-2', '1'))
  await phone.relaunch('pages/getcoupon/lottery')
  // The button is still offered after a draw; the refusal comes with the tap.
  await phone.tap('立即开奖')
  await phone.expectText('今日已经开过奖了')
})

test('creates an account for a guest who reserves a pickup card with a phone number, and adds the card to that account', async () => {
  const guest = await openPhone()
  await guest.openPage('pages/userModule/gift/newAppointment')
  const passwordHint = guest.locateText(/默认密码/).first()
  // Takes the characters between 默认密码 and the next full-width comma. The login at the end uses
  // them, so the test proves that the password shown to the guest really works.
  const password = /默认密码(\S+)，/.exec(await passwordHint.innerText())![1]
  await guest.fillIn('请输入手机号一键快捷注册', '13912345678')
  // Three quick taps have to result in one reservation, which the request count below confirms.
  await guest.tapRepeatedly('立即预约', { times: 3 })
  await guest.expectPage('pages/publicPage/web')
  expect(findRequests('subscribeFromBatchIdNoToken')).toHaveLength(1)

  await guest.openPage('pages/userModule/gift/newAppointment1')
  // This number has the usual eleven digits but an impossible beginning, so a check of the length
  // alone would let it through.
  await guest.fillIn('请输入手机号立即开奖', '12612345678')
  await guest.tap('立即开奖')
  await guest.expectText('请正确输入手机号')
  await guest.fillIn('请输入手机号立即开奖', '13912345678')
  await guest.tap('立即开奖')
  await guest.expectText('元(提货卡)')
  await guest.tap('开心收下')
  await guest.expectPage('pages/publicPage/web')
  expect(await callApi('/api/user/login', { mobile: '13912345678', password })).toMatchObject({ code: 1 })
  // The reservation and the draw were made on two pages with the same number, and together they
  // leave one card in the account.
  expect(pickupCards.filter(({ user_id }) => user_id === findPersonByMobile('13912345678')!.id)).toHaveLength(1)
})

test('lets a user reserve a pickup card, draw it and accept it', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.openPage('pages/userModule/gift/appointment1')
  await phone.tap('去预约')
  await phone.tap('立即预约')
  await phone.tap('已预约')
  await phone.tap('返回')
  await phone.tap('立即开奖')
  await phone.expectText('元(提货卡)')
  await phone.tap('开心收下')
  await phone.tap('查看奖品')
  await phone.expectText('已领取')
})

test('redeems a coupon code only once, and not before the user has logged in', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/coupon', { code: 'HUAISHU88' })
  await phone.expectText('您还未登录')
  await phone.expectPage('pages/login/login')
  expect(findRequests('duihuancode')).toEqual([])

  const owner = await openPhone({ as: '林小满' })
  await owner.openPage('pages/coupon', { code: 'HUAISHU88' })
  await owner.tap('去使用')
  await owner.expectPage('pages/my/discount_conpon/discount_conpon')
  // Going back returns to the page that redeemed the code. It has to show the result without
  // sending the code again, so the count below must still be 1.
  await owner.page.goBack()
  await owner.expectText('绑定成功')
  expect(findRequests('duihuancode')).toHaveLength(1)
})
