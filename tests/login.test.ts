import { expect, test } from 'vitest'
import { endSessions, createSession } from '../server/sessions.ts'
import { cart } from '../server/areas/merchants/cart.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { coupons } from '../server/data/valueBuy.ts'
import { findProductById } from '../server/data/products.ts'
import { messages } from '../server/data/chats.ts'
import { people } from '../server/data/people.ts'
import { openPhone, type Phone } from './browser.ts'
import { samples } from './samples.ts'

const home = 'pages/tabBar/index/index'
const redeem = 'pages/merchant/place_order/new_place_order'

const endLogin = (name: string) => endSessions(people.find(({ record }) => record.user_nickname === name)!.id)

/** The last thing that the app tells by itself at its start: it would find out before the tap that the login has ended. */
async function started(phone: Phone) {
  await expect.poll(() => receivedRequests.some(({ path }) => path === '/api/user/setCid')).toBe(true)
  await phone.settles()
}

test('whose login ends while he types signs in and sends off what he has typed', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.start()
  await phone.open('pages/infomation/report', { toUid: 102 })
  await phone.settles()
  const words = phone.top.locator('textarea')
  await words.fill('卖假货')
  endLogin('林小满')
  await phone.tap('提交')
  await phone.signIn('13800000001')
  await phone.isAt(home)
  expect(receivedRequests.filter(({ fields }) => JSON.stringify(fields).includes('卖假货'))).toHaveLength(2)
})

test('an application that was refused keeps its corrections while its owner signs in again', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.open('pages/my/merchans_apply/merchans_apply2')
  const name = phone.top.getByLabel('商户名称').first()
  await name.fill('何老师书屋')
  endLogin('何老师')
  await phone.tap('重新申请')
  await phone.signIn('13800000008')
  await phone.sees('提交成功')
  expect(receivedRequests.at(-1)?.fields).toMatchObject({ merchant_name: '何老师书屋' })
})

test('a merchant whose login has ended is not taken for somebody without a shop', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.start()
  endLogin('周德海')
  await phone.open('pages/appmerchant/index/purchaseVoucher/purchaseVoucher')
  await phone.signIn('13800000002')
  await phone.isAt('pages/appmerchant/index/purchaseVoucher/purchaseVoucher')
  await phone.settles()
  await phone.misses('请先登录')
})

test('whoever leaves the login page by its arrow leaves the page behind it, too, and no more', async () => {
  const phone = await openPhone()
  await phone.open('pages/index/news')
  await phone.page.goto(`${phone.app}#/pages/my/set/set`)
  await phone.isAt('pages/login/login')
  await phone.page
    .getByLabel('返回')
    .filter({ visible: true })
    .evaluate((arrow: HTMLElement) => {
      arrow.click()
      arrow.click()
    })
  await phone.isAt('pages/index/news')
  await phone.settles()
  await phone.isAt('pages/index/news')
})

test('whose login ended has written off the ticket once he is signed in again', async () => {
  const station = await openPhone({ as: '赵大勇' })
  await station.open('pages/cloud/hx', samples['pages/cloud/hx'])
  await station.sees('确认核销')
  await started(station)
  await station.tapAfter(() => endLogin('赵大勇'), '确认核销')
  await station.signIn('13800000004')
  await station.sees('成功核销')
})

test('whose login ended signs in once, and has reserved', async () => {
  const phone = await openPhone({ as: '赵大勇' })
  await phone.open('pages/userModule/gift/appointment')
  await phone.sees('立即预约')
  await started(phone)
  await phone.tapAfter(() => endLogin('赵大勇'), '立即预约')
  await phone.signIn('13800000004')
  await phone.sees('已预约')
})

test('whose login ends in a talk signs in, and then his last words arrive', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.start()
  await phone.open('pages/infomation/HM-chat', { toUid: 102, title: '周德海' })
  await phone.settles()
  endLogin('林小满')
  await phone.type('说点什么', '还有米吗')
  await phone.tap('发送')
  await phone.tap('请先登录，再接着聊')
  await phone.signIn('13800000001')
  await phone.isAt('pages/infomation/HM-chat')
  await expect.poll(() => messages.filter(({ content }) => content === '还有米吗').length, { timeout: 10_000 }).toBe(1)
  await phone.misses('没有送到，再发一次')
})

test('what a guest has tapped is done once, when he is back', async () => {
  const phone = await openPhone()
  const mine = () => cart.filter(({ user_id, good_id }) => user_id === 101 && good_id === 2103)
  await phone.open('pages/merchant/shop/shop', { id: 11 })
  const more = phone.page
    .locator('.page:not(.away) *', { hasText: findProductById(2103)!.good_name, has: phone.page.getByLabel('增加') })
    .last()
    .getByLabel('增加')
  // Who goes back without signing in has changed his mind, and the button is free again.
  await more.tap()
  await phone.isAt('pages/login/login')
  await phone.page.goBack()
  await phone.isAt('pages/merchant/shop/shop')
  await phone.settles()
  expect(mine()).toMatchObject([{ good_num: 1 }])
  await more.dblclick()
  await phone.signIn('13800000001')
  await phone.isAt('pages/merchant/shop/shop')
  // She had one of it in her cart already.
  await expect.poll(mine).toMatchObject([{ good_num: 2 }])
  await phone.settles()
  expect(mine()).toMatchObject([{ good_num: 2 }])
})

test('a shop that a guest has kept long ago stays kept', async () => {
  const phone = await openPhone()
  await phone.open('pages/merchant/shop/shop', { id: 14 })
  await phone.page.getByLabel('收藏').first().tap()
  await phone.signIn('13800000001')
  await phone.isAt('pages/merchant/shop/shop')
  await phone.page.getByLabel('取消收藏').waitFor()
  await phone.settles()
  expect(receivedRequests.filter(({ path }) => /ShopCollect(Add|Del)/.test(path))).toEqual([])
})

test('nothing goes on for who signs in as somebody else', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/tabBar/my/my')
  await phone.settles()
  const endFor = async (name: string) => {
    endLogin(name)
    await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await phone.settles()
  }
  await endFor('林小满')
  await phone.tap('收藏')
  await phone.signIn('13800000002')
  await phone.isAt('pages/tabBar/my/my')
  await phone.sees('周德海')
  await phone.settles()
  await phone.isAt('pages/tabBar/my/my')
  // His own taps do.
  await endFor('周德海')
  await phone.tap('收藏')
  await phone.signIn('13800000002')
  await phone.isAt('pages/my/collect/collect')
})

test('what stands in an older tab is not sent as somebody else who has signed in since', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/infomation/report', { toUid: 103 })
  await phone.settles()
  const words = phone.top.locator('textarea')
  await words.fill('卖假货')
  const comeBackAfter = (user: number) =>
    phone.page.evaluate(
      ([token, id]) => {
        Object.assign(localStorage, { token_mobile: JSON.stringify(token), user_id: id })
        document.dispatchEvent(new Event('visibilitychange'))
      },
      [createSession(user), String(user)],
    )
  // She has only signed in anew.
  await comeBackAfter(101)
  await phone.settles()
  expect(await words.inputValue()).toBe('卖假货')
  const starts = phone.page.waitForEvent('load')
  await comeBackAfter(102)
  await starts
  await phone.isAt('pages/infomation/report')
  await phone.settles()
  expect(await words.inputValue()).toBe('')
})

test.each([
  ['pages/groupBuying/groupBuyingForm', { type: 4 }, '立即提交', '/api/door/niuApply'],
  [redeem, samples[redeem]!, '确认兑换', '/api/user/createOrderT'],
] as const)('%s: a guest sees his address before anything is ordered to it', async (path, query, button, order) => {
  const phone = await openPhone()
  const orders = () => receivedRequests.filter((call) => call.path === order).length
  await phone.open(path, query)
  await phone.tap(button)
  await phone.signIn('13800000001')
  await phone.isAt(path)
  await phone.settles()
  expect(orders()).toBe(0)
  await phone.tap(button)
  if (path === redeem) await phone.tap('兑换')
  await expect.poll(orders).toBe(1)
})

test('who signs in to write off a coupon does so for his shop, late as that comes to be known', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.open('pages/userModule/discountCoupon/verificationCode')
  await phone.type('请输入订单核销码下的核验码', coupons.find(({ id }) => id === 703)!.code)
  await phone.tap('查询')
  await phone.sees('确认核销')
  await started(phone)
  endLogin('周德海')
  setFault({ path: '/api/merchant/getMerchant', delay: 3000 })
  await phone.tap('确认核销')
  await phone.signIn('13800000002')
  await phone.sees('成功核销')
  expect(receivedRequests.findLast(({ path }) => path === '/api/coupon/CuponCom')?.fields).toMatchObject({
    merchant_id: 11,
  })
})
