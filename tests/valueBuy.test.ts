import { expect, test } from 'vitest'
import { nowInSeconds } from '../server/tables.ts'
import { findOrderById } from '../server/data/orders.ts'
import { formatTime } from '../src/common/time.ts'
import { openPhone, type Phone } from './browser.ts'

/** What the shop's scanner reads from the code on a customer's phone. */
const codeOn = async ({ page, top }: Phone) => {
  const address = await top.locator('img[src*="order/code"]').getAttribute('src')
  return new URL(address!, page.url()).searchParams.get('text')!
}
const scans = ({ page }: Phone, text: string) =>
  page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

test('a set meal is bought, found under the orders, shown to the shop and written off once', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.open('pages/userModule/discountCoupon/index2')
  await buyer.type('火锅、串串、烧烤', '米糕')
  await buyer.misses('水果 10 元券')
  await buyer.tap('米糕豆浆双人餐')
  await buyer.isAt('pages/userModule/discountCoupon/detail')
  await buyer.tap('立即下单')
  await buyer.isAt('pages/merchant/place_order/place_order')
  await buyer.sees('到店')
  await buyer.tap('立即下单')
  await buyer.tap('微信')
  await buyer.tap('支付')
  await buyer.isAt('pages/publicPage/successpay')

  await buyer.open('pages/my/order/order', { status: 0 })
  await buyer.tap('¥18.0')
  await buyer.isAt('pages/userModule/discountCoupon/orderdetail')
  await buyer.tap('米糕豆浆双人餐')
  await buyer.isAt('pages/userModule/discountCoupon/mycoupondetail')
  await buyer.tap('去使用')
  await buyer.isAt('pages/userModule/discountCoupon/combopay')
  const code = await codeOn(buyer)

  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/userModule/discountCoupon/verificationCode')
  await scans(shop, '一张菜单')
  await shop.tap('扫码核销')
  await shop.sees('识别失败请重新扫码一张菜单')
  await scans(shop, code)
  await shop.tap('扫码核销')
  await shop.isAt('pages/userModule/discountCoupon/couponVerification')
  await shop.sees('待核销')
  await shop.tap('确认核销')
  await shop.isAt('pages/userModule/discountCoupon/verificationCode')
  await shop.sees('成功核销')
  await shop.tap('扫码核销')
  await shop.sees('已核销')
  await shop.tap('确认核销')
  await shop.sees('这张券已经核销过了')

  await buyer.relaunch('pages/userModule/discountCoupon/combopay', { coupon_id: 707 })
  await buyer.sees('已使用')
  expect(await buyer.page.locator('img[src*="order/code"]').count()).toBe(0)
})

test('a shop writes off what it looked up, by the signs that a customer reads out', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.open('pages/userModule/discountCoupon/combopay', { coupon_id: 703 })
  const signs = await buyer.page.locator('.code b').innerText()

  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/userModule/discountCoupon/verificationCode')
  const field = '请输入订单核销码下的核验码'
  await shop.type(field, '00000000')
  await shop.tap('查询')
  await shop.sees('未查询到订单')
  await shop.type(field, signs)
  await shop.tap('查询')
  await shop.sees('早起一份米糕')
  await shop.type(field, `${signs}1`)
  await shop.misses('早起一份米糕')
  await shop.type(field, signs)
  await shop.page.getByText('查询', { exact: true }).dblclick({ delay: 60 })
  await shop.sees('待核销')
  await shop.tap('确认核销')
  await shop.sees('成功核销')
  await shop.sees('查询')
})

test('the coupon that is chosen comes off what a shop is paid', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('取消')
  await phone.tap('我的优惠券')
  await phone.isAt('pages/userModule/discountCoupon/choose_coupon')
  await phone.tap('消费满50抵10')
  await phone.tap('消费满59抵8')
  await phone.tap('确认使用')
  await phone.isAt('pages/publicPage/pay')
  for (const key of ['6', '0']) await phone.tap(key)
  await phone.sees('本次交易实际支付:¥52.00')
})

test('an unused coupon is paid back, but not on the day it was bought', async () => {
  const order = findOrderById(5021)!
  const { create_time } = order
  order.create_time = formatTime(nowInSeconds())
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/userModule/discountCoupon/mycoupondetail', { id: 701 })
  await phone.open('pages/userModule/discountCoupon/refund', {
    coupon_id: 731,
    buy_order_number: order.order_number,
  })
  await phone.tap('确认退款')
  await phone.sees('请输入退款理由')
  await phone.type('请输入退款理由', '不去了')
  await phone.tap('确认退款')
  await phone.sees('当日交易订单无法退款!')
  order.create_time = create_time
  await phone.tap('确认退款')
  await phone.isAt('pages/userModule/discountCoupon/mycoupondetail')
  await phone.sees('退款成功')
})

test('a voucher that can’t be used closes its page and not the one below; nothing is written off unseen', async () => {
  const shop = await openPhone({ as: '周德海' })
  await shop.open('pages/userModule/discountCoupon/verificationCode')
  // It may have gone again before one could look for it.
  const used = '#/pages/userModule/discountCoupon/couponVerification?order_id=755&type=da'
  await shop.page.evaluate((hash) => (location.hash = hash), used)
  await shop.sees('这张券不能再用了')
  await shop.settles()
  await shop.isAt('pages/userModule/discountCoupon/verificationCode')

  await shop.hold()
  await shop.open('pages/userModule/discountCoupon/couponVerification', { order_id: 5020, type: '' })
  await shop.tap('确认核销')
  await shop.sees('订单还没有加载出来')
})
