/*
 * Drives simulated phones of customers and merchants through buying, redeeming, spending and
 * refunding coupons. A redemption code travels from the customer's page to the merchant's, either
 * through the mocked scanner or through the search field. The tests also change the server's
 * records directly, so that a price, a status or a purchase time differs from what a page has
 * loaded or would normally get. Two tests compare the complete list of redemption requests, so
 * that list must hold nothing from an earlier test.
 */
import { expect, test } from 'vitest'
import { findOrderById } from '../server/data/orders.ts'
import { couponsOnSale, couponStatus, userCoupons } from '../server/data/valueBuy.ts'
import { receivedRequests } from '../server/faults.ts'
import { nowInSeconds } from '../server/tables.ts'
import { formatTime } from '../src/common/time.ts'
import { OrderState } from '../src/records/orderState.ts'
import { findSheetAmount, openPhone, recordAnnouncements, type Phone } from './browser.ts'

/** Returns the text of the QR code that the customer's phone displays. */
const readQrCode = async ({ page, topPage }: Phone) => {
  // The code is the `text` parameter of the image's address, so the image itself needn't be
  // decoded. The page's URL serves as the base in case `src` is relative.
  const imageUrl = await topPage.locator('img[src*="order/code"]').getAttribute('src')
  return new URL(imageUrl!, page.url()).searchParams.get('text')!
}
/** Sets the text that the phone's scanner will return. */
const setScanResult = ({ page }: Phone, text: string) =>
  page.evaluate((code) => window.lumaro.setMockResult('scan', code), text)

/** Returns what the app has sent to redeem coupons, without the merchant's login token. */
const getRedemptions = () =>
  receivedRequests
    .filter(({ path }) => path === '/api/coupon/CuponCom')
    .map(({ fields: { token, ...redemption } }) => redemption)

test('sells a set meal, and lets the shop redeem the buyer’s code only once', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage('pages/userModule/discountCoupon/index2')
  await buyer.fillIn('火锅、串串、烧烤', '米糕')
  await buyer.expectNoText('水果 10 元券')
  await buyer.tap('米糕豆浆双人餐')
  await buyer.expectPage('pages/userModule/discountCoupon/detail')
  await buyer.tap('立即下单')
  await buyer.expectPage('pages/merchant/place_order/place_order')
  await buyer.expectText('到店')
  // The order page is already open when the price changes. The first attempt to pay must therefore
  // end with a notice, and the buyer has to start the payment again.
  couponsOnSale.find(({ coupon_title }) => coupon_title === '米糕豆浆双人餐')!.price = '19.00'
  await buyer.tap('立即下单')
  await buyer.tap('微信')
  await buyer.expectText('价格有变动，请核对订单')
  await buyer.tap('立即下单')
  await buyer.tap('微信')
  await buyer.tap('支付')
  await buyer.expectPage('pages/publicPage/successpay')

  // The buyer finds the redemption code among the orders.
  await buyer.openPage('pages/my/order/order', { status: 0 })
  await buyer.tap('¥18.0')
  await buyer.expectPage('pages/userModule/discountCoupon/orderdetail')
  await buyer.tap('去使用')
  await buyer.expectPage('pages/userModule/discountCoupon/mycoupondetail')
  await buyer.tap('去使用')
  await buyer.expectPage('pages/userModule/discountCoupon/combopay')
  const redemptionCode = await readQrCode(buyer)

  // The shop redeems the code. A second attempt fails.
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/userModule/discountCoupon/verificationCode')
  // A scanned text that isn't a redemption code must appear at the end of the error message. The
  // comparison of requests below also proves that this scan redeemed nothing.
  await setScanResult(merchant, '一张菜单')
  await merchant.tap('扫码核销')
  await merchant.expectText('识别失败请重新扫码一张菜单')
  await setScanResult(merchant, redemptionCode)
  await merchant.tap('扫码核销')
  await merchant.expectPage('pages/userModule/discountCoupon/couponVerification')
  await merchant.expectText('待核销')
  await merchant.tap('确认核销')
  await merchant.expectPage('pages/userModule/discountCoupon/verificationCode')
  await merchant.expectText('成功核销')
  // Takes the last coupon in the list as the one just bought, so nothing else may add a coupon
  // before this line.
  const { id: coupon_id, code, order_id } = userCoupons.at(-1)!
  const { order_number } = findOrderById(order_id)!
  // A scanned code is sent with the order number and `type` 2. A typed code is sent without an
  // order number and with `type` 1, as the next test shows.
  expect(getRedemptions()).toEqual([{ merchant_id: 11, order_number, code, type: 2 }])
  // The scanner still returns the same code, because its mocked result stays set.
  await merchant.tap('扫码核销')
  await merchant.expectText('已核销')
  // The message about the previous redemption disappears early, because it would cover the next coupon.
  await merchant.page.getByText('成功核销').waitFor({ state: 'hidden', timeout: 3000 })
  await merchant.tap('确认核销')
  await merchant.expectText('这张券已经核销过了')

  await buyer.relaunch('pages/userModule/discountCoupon/combopay', { coupon_id })
  await buyer.expectText('已使用')
  // `count()` doesn't wait. Without the check for the status text before it, a count of 0 could
  // also mean that the page hasn't loaded yet.
  expect(await buyer.page.locator('img[src*="order/code"]').count()).toBe(0)
})

test('lets a merchant find and redeem a coupon by typing its code', async () => {
  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage('pages/userModule/discountCoupon/combopay', { coupon_id: 703 })
  const couponCode = await buyer.page.locator('.code b').innerText()

  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/userModule/discountCoupon/verificationCode')
  const codeField = '请输入订单核销码下的核验码'
  await merchant.fillIn(codeField, '00000000')
  // Recording starts before the failed search, but the lists expected below contain only coupon
  // titles.
  const getAnnouncements = await recordAnnouncements(merchant)
  await merchant.tap('查询')
  await merchant.expectText('未查询到订单')
  const coupon = userCoupons.find(({ id }) => id === 703)!
  // An expired coupon must still be found and announced. The status is reset afterwards, because
  // the same coupon is redeemed at the end.
  coupon.status = couponStatus.expired
  await merchant.fillIn(codeField, couponCode)
  await merchant.tap('查询')
  await merchant.expectText('早起一份米糕')
  await expect.poll(getAnnouncements).toEqual(['早起一份米糕'])
  coupon.status = couponStatus.unused
  // The merchant enters the code of another coupon, but corrects it during the search.
  await merchant.fillIn(codeField, userCoupons[0]!.code)
  await merchant.expectNoText('早起一份米糕')
  // Keeps the reply for the wrong code on its way while the merchant corrects the input. When it
  // arrives late, it must end the loading state without announcing the other coupon.
  await merchant.holdResponses()
  await merchant.tap('查询')
  await merchant.expectText('加载中')
  await merchant.fillIn(codeField, couponCode)
  await merchant.deliverResponses()
  await merchant.expectNoText('加载中')
  // A double tap must count as one search. `exact` keeps the locator from matching longer texts
  // that contain the same word.
  await merchant.page.getByText('查询', { exact: true }).dblclick({ delay: 60 })
  await merchant.expectText('待核销')
  // One entry comes from the search for the expired coupon and one from the double tap. A third
  // would mean that the late reply or the second tap was announced too.
  const announcements = ['早起一份米糕', '早起一份米糕']
  await expect.poll(getAnnouncements).toEqual(announcements)
  // The merchant returns to the app, which then loads the same coupon again. A screen reader must not repeat it.
  await merchant.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await merchant.waitUntilLoaded()
  // The list is already as expected, so polling would succeed at once. The fixed pause gives an
  // unwanted repetition time to appear.
  await merchant.page.waitForTimeout(300)
  expect(await getAnnouncements()).toEqual(announcements)
  await merchant.tap('确认核销')
  await merchant.expectText('成功核销')
  await merchant.expectText('查询')
  expect(getRedemptions()).toEqual([{ merchant_id: 11, code: couponCode, type: 1 }])
})

test('lets a supermarket redeem a city voucher after scanning the customer’s code', async () => {
  const customer = await openPhone({ as: '林小满' })
  await customer.openPage('pages/userModule/discountCoupon/zfcoupondetail', { id: 752 })
  const supermarket = await openPhone({ as: '万国兴' })
  await supermarket.openPage('pages/userModule/discountCoupon/verificationCode', { type: 'da' })
  await setScanResult(supermarket, await readQrCode(customer))
  await supermarket.tap('扫码核销')
  await supermarket.tap('确认核销')
  await supermarket.expectText('用户余额已到账')
})

test('deducts the chosen coupon and the chosen pickup card from a payment to a shop', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/publicPage/pay', { merchant_id: 11 })
  await phone.tap('取消')
  await phone.tap('我的优惠券')
  await phone.expectPage('pages/userModule/discountCoupon/choose_coupon')
  await phone.tap('消费满50抵10')
  // The second choice must replace the first. For an amount of 60, this coupon alone leaves 60 − 8
  // = 52, while both together would leave 42.
  await phone.tap('消费满59抵8')
  await phone.tap('确认使用')
  await phone.expectPage('pages/publicPage/pay')
  for (const key of ['6', '0']) await phone.tap(key)
  await phone.expectText('本次交易实际支付:¥52.00')
  await phone.tap('我的卡')
  await phone.tap('NO.782')
  await phone.tap('确定')
  await phone.tap('确认')
  await phone.tap('微信')
  // The pickup card covers 50 of the remaining 52, so only 2 is left for WeChat.
  expect(await findSheetAmount(phone, '微信小程序').innerText()).toBe('¥2.00')

  await phone.relaunch('pages/userModule/discountCoupon/mycoupondetail', { id: 701 })
  await phone.tap('去使用')
  await phone.expectPage('pages/publicPage/pay')
  await phone.expectText('满 59 减 8')
})

test('refunds an unused coupon, but not on the day of purchase', async () => {
  const order = findOrderById(5021)!
  // Kept so that the same form can be submitted again after the refusal, with only the purchase
  // date changed.
  const originalPurchaseTime = order.create_time
  order.create_time = formatTime(nowInSeconds())
  const phone = await openPhone({ as: '林小满' })
  // This page lies below the refund form, and the app must return to it after the refund.
  await phone.openPage('pages/userModule/discountCoupon/mycoupondetail', { id: 701 })
  await phone.openPage('pages/userModule/discountCoupon/refund', {
    coupon_id: 731,
    buy_order_number: order.order_number,
  })
  await phone.tap('确认退款')
  await phone.expectText('请输入退款理由')
  await phone.fillIn('请输入退款理由', '不去了')
  await phone.tap('确认退款')
  await phone.expectText('当日交易订单无法退款!')
  order.create_time = originalPurchaseTime
  await phone.tap('确认退款')
  await phone.expectPage('pages/userModule/discountCoupon/mycoupondetail')
  await phone.expectText('退款成功')
  await phone.openPage('pages/userModule/discountCoupon/orderdetail', { id: order.id })
  await phone.expectText('已退款')
  await phone.expectNoText('去使用')
  // Sets the state directly on the server's record, since the refund above leads to a different
  // one. The page is then relaunched to load it.
  order.status = OrderState.returning
  await phone.relaunch('pages/userModule/discountCoupon/orderdetail', { id: order.id })
  await phone.expectText('退货中')
  await phone.expectNoText('去使用')
})

test('returns to the previous page if a voucher can’t be redeemed, and doesn’t redeem an order that is still loading', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/userModule/discountCoupon/verificationCode')
  // The voucher's page closes again at once, so the test can't wait for it. Change only the URL.
  const usedVoucherHash = '#/pages/userModule/discountCoupon/couponVerification?order_id=755&type=da'
  await merchant.page.evaluate((hash) => (location.hash = hash), usedVoucherHash)
  await merchant.expectText('这张券不能再用了')
  await merchant.waitUntilLoaded()
  await merchant.expectPage('pages/userModule/discountCoupon/verificationCode')

  // Must come before the page opens, so that its order can't load before the merchant taps the
  // button.
  await merchant.holdResponses()
  await merchant.openPage('pages/userModule/discountCoupon/couponVerification', { order_id: 5020, type: '' })
  await merchant.tap('确认核销')
  await merchant.expectText('订单尚未加载完成')
})
