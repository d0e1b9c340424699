/*
 * Drives the app on emulated phones through buying: cart, order form, payment sheet, and then the
 * resulting order. The server runs in the test process, so the tests import its arrays of orders,
 * payments, products and coupons and either check them or edit them while a form is open. That is
 * how they simulate a price rise, a used coupon or a cart that was ordered elsewhere. The edits
 * must happen in place, because the server holds the same arrays. The tests don't undo them, so
 * later tests in this file see the changed data.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { cart } from '../server/areas/merchants/cart.ts'
import { groupLeaderCoupons } from '../server/data/coupons.ts'
import { claimedProductCoupons } from '../server/data/mall.ts'
import { orders } from '../server/data/orders.ts'
import { findProductById, products, shopCategories } from '../server/data/products.ts'
import { setFault } from '../server/faults.ts'
import { payments } from '../server/pay.ts'
import { toYuan } from '../src/common/money.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { expectSameAmountInWeChat, openPhone, type Phone } from './browser.ts'
import { chooseAddress } from './pickers.ts'

test('lets a buyer find a shop, choose a variant of a product, order it and pay', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.startApp()
  await phone.tap('搜商品和店铺')
  await phone.fillIn('请输入关键字进行搜索', '粮油铺。')
  await phone.tap('确认')
  await phone.tap('找店铺')
  await phone.tap('老槐树粮油铺')
  await phone.expectPage('pages/merchant/shop/shop')
  await phone.tap('选择规格')
  await phone.tap('10 公斤')
  await phone.page.getByLabel('增加').last().tap()
  await phone.page.getByLabel('关闭').last().tap()
  await phone.tap('价格确认')
  await phone.expectPage('pages/merchant/place_order/place_order')
  await phone.expectText('桑溪镇一季稻')
  // The second phone has to open the form before the first one orders, so that it still shows the
  // cart as it was before the payment.
  const otherPhone = await openPhone({ as: '林小满' })
  await otherPhone.openPage('pages/merchant/place_order/place_order', { id: 11 })
  await otherPhone.expectText('桑溪镇一季稻')
  await chooseAddress(phone, '镇中学传达室')
  await phone.fillIn('商品、配送补充说明', '要今年的新米')
  await phone.tap('立即下单')
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
  // `toMatchObject` also compares the length of arrays, so the order must have exactly these two
  // items in this order. The beans were already in the cart, and the test has added the rice.
  expect(orders[0]).toMatchObject({
    order_address: 2,
    order_message: '要今年的新米',
    orderDetails: [{ specification_id: { name: '10 公斤' } }, { good_data: { good_name: '红芸豆 1 公斤' } }],
  })

  await phone.openPage('pages/my/order/order', { status: 0 })
  await phone.topPage.locator('.lm-card', { hasText: '桑溪镇一季稻' }).first().getByText('待发货').waitFor()
  // The same cart can't be ordered again from a form that is still open on another phone. People need at least a second
  // to pick up another phone.
  await otherPhone.page.waitForTimeout(1000)
  await otherPhone.tap('立即下单')
  await otherPhone.tap('微信')
  await otherPhone.expectText('已付款的请在订单中查看')
})

test('charges the amount on the payment sheet for a mall order with discounts and a shipping fee', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Emptying the array in place makes the coupon claimable again, whatever has been claimed
  // before.
  claimedProductCoupons.length = 0
  // The buyer claims a coupon for this product, and gets a member discount for another one that is already in the cart.
  await phone.openPage('pages/third_goods/goods/goods', { id: 885015, type: 1 })
  await phone.expectText('立即领取')
  // One answer still shows the state before the claim. The order form must offer the coupon
  // nevertheless.
  setFault({ path: '/api/good/searchSingleCoupon', stale: true, times: 1 })
  await phone.tap('立即领取')
  await phone.tap('立即购买')
  // The page and its pop-up both have a button with this text, so the search is limited to the
  // pop-up.
  await phone.page.locator('.van-popup').getByText('立即购买').tap()
  await phone.expectText('单品卷')
  await phone.page.goBack()
  await phone.tap('加入购物车')
  await phone.page.locator('.van-popup').getByText('加入购物车').last().tap()
  await phone.tap('去结算')
  await phone.expectPage('pages/third_goods/cart/cart')
  await phone.tap('全选')
  await phone.tap('提交订单')
  await phone.expectPage('pages/third_goods/confirm_order/confirm_order')
  await phone.waitUntilLoaded()
  await phone.tap('立即下单')
  const displayedAmount = await expectSameAmountInWeChat(phone)

  // The buyer decides to pay from the balance instead.
  await phone.page.getByRole('button', { name: '取消', exact: true }).tap()
  // Wait until the mocked payment app has closed, because the next taps are meant for the order
  // form behind it.
  await phone.expectNoText('微信小程序')
  await phone.tap('立即下单')
  await phone.payWithBalance()
  await phone.tap('继续付款')
  await phone.expectPage('pages/my/order/order')
  await phone.topPage.locator('.lm-card').first().getByText('待发货').waitFor()
  // The last payment is the one from the balance. Its amount must equal what the sheet showed for
  // the cancelled WeChat payment, so switching the payment method must not change the price.
  expect(`¥${toYuan(payments.at(-1)!.cents)}`).toBe(displayedAmount)
  expect(orders[0]).toMatchObject({ discount: '8.00', takefood_user: '2.45', order_message: '含运费24.00元' })
})

test('doesn’t charge for the same cart of the mall a second time on another phone with the same account', async () => {
  const [firstPhone, secondPhone] = [await openPhone({ as: '林小满' }), await openPhone({ as: '林小满' })]
  // Loads the cart afresh, selects products and stops at the open payment sheet. Nothing is paid
  // yet, so two phones can hold sheets for the same products.
  async function openPaymentSheet(phone: Phone, selection: string, cartPage: PagePath = 'pages/third_goods/cart/cart') {
    await phone.relaunch(cartPage)
    await phone.page.getByRole('checkbox', { name: selection }).tap()
    for (const button of ['提交订单', '立即下单']) await phone.tap(button)
    await phone.expectText('付款')
  }
  // The first phone orders only one of the products, so the others stay in the cart.
  await openPaymentSheet(firstPhone, '加大双人伞')
  // This selection includes the umbrella from the first phone's sheet, so the two orders overlap
  // in one product.
  await openPaymentSheet(secondPhone, '全选')
  // Counted while both sheets are open. The first phone's payment then raises the count by one,
  // and both attempts on the second phone must leave it there.
  const paymentCount = payments.length
  await firstPhone.payWithBalance()
  await firstPhone.expectPage('pages/my/order/order')

  // On the second phone, the payment sheet is still open.
  const alreadyOrdered = '商品已不在购物车中，请先查看订单'
  await secondPhone.payWithBalance()
  await secondPhone.expectText(alreadyOrdered)
  // Wait until the message disappears. Otherwise the check after the WeChat attempt could pass
  // because of the old message.
  await secondPhone.expectNoText(alreadyOrdered)
  await secondPhone.tap('立即下单')
  await secondPhone.tap('微信')
  await secondPhone.expectText(alreadyOrdered)
  expect(payments).toHaveLength(paymentCount + 1)

  // The resale mall has its own cart.
  await firstPhone.openPage('pages/third_goods/goods/goods', { id: 885001, type: 1, isSell: 1 })
  await firstPhone.tap('加入购物车')
  await firstPhone.page.locator('.van-popup').getByText('加入购物车').last().tap()
  await firstPhone.expectText('您已经成功加入购物车')
  // Both sheets must be open before the first phone pays, or the second phone would load a cart
  // without the product.
  for (const phone of [firstPhone, secondPhone])
    await openPaymentSheet(phone, '全选', 'pages/third_goods/sell_cart/sell_cart')
  await firstPhone.payWithBalance()
  await firstPhone.expectPage('pages/my/order/order')
  await secondPhone.payWithBalance()
  await secondPhone.expectText(alreadyOrdered)
  expect(payments).toHaveLength(paymentCount + 2)
})

test('doesn’t take money from stored-value cards for a cart that was just ordered on another phone', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/merchant/place_order/place_order', { id: 11 })
  await phone.tap('立即下单')
  await phone.tap('臻享卡')
  await phone.tap(/8600 2101 0001/)
  // The card is already chosen at this point. Removing the shop's rows from the cart now has the
  // same effect as an order from another phone between choosing the card and confirming.
  const paymentCount = payments.length
  const otherRows = cart.filter(({ merchant_message_id }) => merchant_message_id !== 11)
  cart.splice(0, cart.length, ...otherRows)
  await phone.tap('立即支付')
  await phone.expectText('暂无待结算商品')
  expect(payments).toHaveLength(paymentCount)
})

test('charges the amount on the payment sheet for an order with a coupon, even if the price has risen or the coupon is used', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/merchant/commodity/commodity', { id: 2002 })
  await phone.tap('立即下单')
  await phone.tap('确认购买')
  await phone.expectPage('pages/merchant/place_order/place_order')
  await phone.tap('团团券')
  await phone.tap('NO.792')
  await phone.tap('确定')
  await phone.expectText('合计:¥5.99')
  // The form still shows the old total of ¥5.99. The first attempt to pay must therefore end with
  // a message, and the second one uses the new price.
  findProductById(2002)!.good_price = 49.9
  await phone.tap('立即下单')
  await phone.tap('微信')
  await phone.expectText('价格有变动，请核对订单')
  await phone.tap('立即下单')
  // With the coupon, the new total is ¥15.01. Without it, the form shows ¥45.01 further down, so
  // the coupon is worth ¥30.00.
  expect(await expectSameAmountInWeChat(phone)).toBe('¥15.01')
  // The buyer pays, and returns to the app without a result.
  await phone.tap('取消')
  groupLeaderCoupons.find(({ id }) => id === 792)!.status = 1
  // Browsers send this event when the user returns from another app. The form has to react by
  // loading the coupons again, which removes the used one from the total.
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectText('合计:¥45.01')
  // The shop stops selling the product.
  findProductById(2002)!.good_shelves_status = 2
  await phone.tap('立即下单')
  await phone.tap('微信')
  await phone.expectText('有商品已下架，请核对订单')
})

test.each([
  ['the products of the first one are still being rendered', '第9类', '第6类'],
  ['the list is still scrolling to the first one', '第1类', '第9类'],
])('shows the second of two quickly tapped categories in a big shop, although %s', async (_, firstName, secondName) => {
  // Replace the shop's categories with ten large ones.
  const productsPerCategory = 300
  const [category, product] = [shopCategories[0]!, findProductById(2103)!]
  const categories = Array.from({ length: 10 }, (_, index) => ({
    ...category,
    id: 500 + index,
    name: `第${index}类`,
  }))
  // `splice` limits the number of deleted items to the length of the array, so `Infinity` removes
  // all old categories.
  shopCategories.splice(0, Infinity, ...categories)
  // Creates 3000 products, 300 in a row for each category. For example, index 601 gives category
  // index 2, so product 10601 belongs to category 502.
  for (let index = 0; index < categories.length * productsPerCategory; index++) {
    const categoryIndex = Math.floor(index / productsPerCategory)
    products.push({ ...product, id: 10_000 + index, classify_id: categories[categoryIndex]!.id })
  }

  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/merchant/shop/goodsList', { merchant_id: 11 })
  const categoryList = phone.page.locator('nav')
  // Both positions are measured before the first tap, so that nothing delays the second one.
  const firstBox = await categoryList.getByText(firstName).boundingBox()
  const secondBox = await categoryList.getByText(secondName).boundingBox()
  // Raw touches don't wait for the page as `tap` does, so wait here until it accepts them.
  await phone.page.waitForFunction(acceptsTaps)
  // Tap positions instead of elements, because `tap` would wait until the list stops moving.
  await phone.page.touchscreen.tap(firstBox!.x + 9, firstBox!.y + 9)
  await phone.page.touchscreen.tap(secondBox!.x + 9, secondBox!.y + 9)
  // Simulate a slow phone, which still sends scroll events from the first tap.
  await phone.page.waitForTimeout(300)
  // Scrolling by one pixel is enough to cause a scroll event. It must not bring back the first
  // category.
  await phone.page.locator('.scroller').evaluate((scroller) => scroller.scrollBy(0, 1))

  // `boundingBox` returns null while the heading isn't rendered. The result is then undefined,
  // which fails the comparison, so the poll tries again.
  const getHeadingTop = async () => (await phone.page.locator('h2', { hasText: secondName }).boundingBox())?.y
  // A busy machine needs many seconds to render all products above the heading.
  await expect.poll(getHeadingTop, { timeout: 60_000 }).toBeLessThan(200)
  // If a busy machine pauses while it scrolls, the previous category is highlighted until the list has stopped.
  await expect.poll(() => categoryList.locator('.on').innerText()).toBe(secondName)
})

test('closes the list of addresses as soon as an errand form contains the address that the user has just added', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/wmall/my/setorder/setorder')
  await phone.tap('收货')
  await phone.tap('添加新地址+')
  await phone.fillIn('名称', '乔一')
  await phone.fillIn('电话', '13900001111')
  await phone.fillIn('详细地址', '新路9号')
  await phone.tap('省市区')
  await phone.tap('确认')
  await phone.tap('确认保存')
  // Saving must lead back to the form with the new address filled in, without another tap in the
  // list.
  await phone.expectPage('pages/wmall/my/setorder/setorder')
  await phone.expectText(/新路9号/)
  await phone.expectNoText('选择地址')
})
