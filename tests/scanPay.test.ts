import { expect, test } from 'vitest'
import { userCoupons } from '../server/data/valueBuy.ts'
import { setFault } from '../server/faults.ts'
import { parseUrl } from '../src/runtime/pageUrl.ts'
import { openPhone, type Phone } from './browser.ts'

const couponListPath = '/api/coupon/scanList'

/** Returns the last order that the app has passed to the operator's mini program. */
async function getLastMiniProgramOrder({ page }: Phone) {
  const calls = (await page.evaluate(() => window.lumaro.getMockCalls('miniProgram'))) as { path: string }[]
  return parseUrl(calls.at(-1)!.path).query
}

async function typeAmount(phone: Phone, amount: string) {
  for (const digit of amount) await phone.topPage.locator('.keys').getByText(digit, { exact: true }).tap()
}

test('asks before a payment without coupons if the coupons didn’t load, and suggests a coupon if they load late', async () => {
  const phone = await openPhone({ as: '林小满' })
  setFault({ path: couponListPath, refuse: '系统繁忙' })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await typeAmount(phone, '60')
  await phone.expectNoText('0张')
  await phone.tap('我的优惠券')
  await phone.expectText('系统繁忙')
  await phone.tap('确认')
  await phone.expectText('优惠券加载失败')
  await phone.tap('再想想')
  await phone.expectNoText('微信')

  // This time, the coupons load after the user has confirmed the amount. The app suggests one of them before the
  // payment.
  setFault({ path: couponListPath, delay: 1000 })
  // The button ignores taps for a moment after the previous attempt.
  await phone.page.waitForTimeout(700)
  await phone.tap('确认')
  await phone.expectText('有可用的优惠券满50减10')
  await phone.page.getByRole('button', { name: '取消', exact: true }).tap()
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  expect(await getLastMiniProgramOrder(phone)).toMatchObject({ money: '60', is_coupon: '0' })
})

test('removes the chosen set meal coupon from a payment if the coupon has been used in the meantime', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('取消')
  await phone.tap('我的优惠券')
  const setMeal = userCoupons.find(
    ({ user_id, merchant_id, red_packet_type }) => user_id === 101 && merchant_id === 11 && red_packet_type === 2,
  )!
  await phone.tap(setMeal.coupon_title)
  await phone.tap('确认使用')
  await phone.expectText('套餐券')
  setMeal.status = 1
  await phone.tap('确认')
  await phone.expectText('我的优惠券')
})

test('lets a user with an expired login pay a shop as a guest', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 12 })
  await typeAmount(phone, '12')
  await phone.waitUntilLoaded()
  setFault({ path: '/api/user/userInfo', refuse: 'token已过期' })
  await phone.tap('确认')
  await phone.tap('微信')
  // After a visit to the login page, the app asks again, because the user may still want to sign in.
  await phone.tap('去登录')
  await phone.expectPage('pages/login/login')
  await phone.page.goBack()
  await phone.tap('微信')
  // If the user closes the question without an answer, the app mustn't pay without the user's coupons.
  await phone.expectText('登录已过期')
  await phone.page.keyboard.press('Escape')
  await phone.expectNoText('登录已过期')
  expect(await phone.page.evaluate(() => window.lumaro.getMockCalls('miniProgram'))).toEqual([])
  await phone.tap('微信')
  await phone.tap('不登录，直接支付')
  await phone.expectText('微信小程序')
  expect(await getLastMiniProgramOrder(phone)).toMatchObject({ money: '12', token: '' })
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
})

test('accepts a voucher right after the start, before the push service has assigned an ID to the phone', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.page.addInitScript(() => {
    // The app checks every second whether the push service has assigned an ID. Make it wait longer.
    const { setInterval } = globalThis
    const delayedSetInterval = (callback: () => void, interval?: number) =>
      setInterval(callback, interval === 1000 ? 6000 : interval)
    globalThis.setInterval = delayedSetInterval as typeof setInterval
  })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('立即使用')
  await typeAmount(phone, '60')
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  expect(await getLastMiniProgramOrder(phone)).toMatchObject({ money: '60', is_coupon: '1' })
})
