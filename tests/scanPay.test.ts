import { expect, test } from 'vitest'
import { setFault } from '../server/faults.ts'
import { coupons } from '../server/data/valueBuy.ts'
import { parseUrl } from '../src/runtime/pageUrl.ts'
import { openPhone, type Phone } from './browser.ts'

const held = '/api/coupon/scanList'
/** What the operator's mini program has got last. */
const order = ({ page }: Phone) =>
  page
    .evaluate(() => (window.lumaro.getMockCalls('miniProgram').at(-1) as { path: string }).path)
    .then((path) => parseUrl(path).query)

async function type(phone: Phone, amount: string) {
  for (const key of amount) await phone.top.locator('.keys').getByText(key, { exact: true }).tap()
}

test('nobody pays a shop in full because his coupons are late or refused, unless he says so', async () => {
  const phone = await openPhone({ as: '林小满' })
  setFault({ path: held, refuse: '系统繁忙' })
  await phone.open('pages/publicPage/pay', { merchant_id: 11 })
  await type(phone, '60')
  await phone.misses('0张')
  await phone.tap('我的优惠券')
  await phone.sees('系统繁忙')
  await phone.tap('确认')
  await phone.sees('你的优惠券没有加载出来')
  await phone.tap('再想想')
  await phone.misses('微信')

  // They come while he confirms, and he is asked before he pays.
  setFault({ path: held, delay: 1000 })
  // Right after an answer it takes no tap.
  await phone.page.waitForTimeout(700)
  await phone.tap('确认')
  await phone.sees('有可用的优惠券满50减10')
  await phone.page.getByRole('button', { name: '取消', exact: true }).tap()
  await phone.tap('微信')
  await phone.sees('微信小程序')
  expect(await order(phone)).toMatchObject({ money: '60', is_coupon: '0' })
})

test('a set meal that was used meanwhile is no longer applied', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('取消')
  await phone.tap('我的优惠券')
  const meal = coupons.find((one) => one.user_id === 101 && one.merchant_id === 11 && one.red_packet_type === 2)!
  await phone.tap(meal.coupon_title)
  await phone.tap('确认使用')
  await phone.sees('套餐券')
  meal.status = 1
  await phone.tap('确认')
  await phone.sees('我的优惠券')
})

test('whose login has ended can pay a shop as a guest', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/publicPage/pay', { merchant_id: 12 })
  await type(phone, '12')
  await phone.settles()
  setFault({ path: '/api/user/userInfo', refuse: 'token已过期' })
  await phone.tap('确认')
  await phone.tap('微信')
  // Who goes back from the login hasn't said yet that he pays as a guest.
  await phone.tap('去登录')
  await phone.isAt('pages/login/login')
  await phone.page.goBack()
  await phone.tap('微信')
  await phone.tap('不登录，直接付')
  await phone.sees('微信小程序')
  expect(await order(phone)).toMatchObject({ money: '12', token: '' })
  await phone.tap('支付')
  await phone.isAt('pages/publicPage/successpay')
})

test('a voucher pays right after the start, too, though the phone learns its own id later', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.page.addInitScript(() => {
    const { setInterval } = globalThis
    const later = (act: () => void, ms?: number) => setInterval(act, ms === 1000 ? 6000 : ms)
    globalThis.setInterval = later as typeof setInterval
  })
  await phone.open('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('立即使用')
  await type(phone, '60')
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.sees('微信小程序')
  expect(await order(phone)).toMatchObject({ money: '60', is_coupon: '1' })
})
