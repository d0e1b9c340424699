/*
 * Orders doors and locks as a dealer, a guest and a salesperson, from the store or cart to the
 * stored order. The tests read and change the server's cart, stock and orders directly, while the
 * taps go through the app. Faults set for single API paths delay, lose or outdate responses, and a
 * later call with only the path ends them. Many checks count orders or compare quantities, because
 * the main risk is an order or a change that is made twice or gets lost.
 */
import { expect, test } from 'vitest'
import { doorOrders } from '../server/data/doorOrders.ts'
import { doorCart, findDoorVariant } from '../server/data/doors.ts'
import { setFault } from '../server/faults.ts'
import { DoorState } from '../src/records/doorState.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { choosePicture, openPhone } from './browser.ts'
import { openInWeChatBrowser } from './weChatBrowser.ts'

test('lets a dealer sign a supplier’s contracts, add doors to the cart and order them on credit', async () => {
  // The cart already contains another door, which the dealer doesn't order today.
  doorCart.push({ id: 3, personId: 105, brandId: 3446, variantId: 55020, quantity: 1 })
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/doorDupplyChain/index/indexcopy', { merchantId: 3446 })
  await phone.tap('桑溪木门厂')

  await phone.expectText('供货合同（桑溪木门）')
  await phone.tap('返回')
  // The store opens the contracts only once, so that the dealer can go back without signing them.
  await phone.expectText('签署合同后即可进店')
  await phone.tap('去签合同')
  await phone.tap('确认阅读并同意')
  await phone.expectText('请选择合同')
  // Both contracts have to be ticked before the dealer can sign them in one go.
  for (const contract of ['供货合同（桑溪木门）', '货款结算协议（桑溪木门）'])
    await phone.page.getByRole('checkbox', { name: contract }).tap()
  await phone.tap('确认阅读并同意')
  await phone.tap('同意并签署')
  await phone.expectText('暂无合同')
  await phone.tap('返回')

  // Add doors to the cart. The first variant is sold out, and there are only 12 doors of the second one.
  await phone.tap('橡木套装门')
  await phone.tap('申请赊账')
  await phone.expectText('请选择规格')
  await phone.tap('胡桃色 2100×900')
  await phone.expectText('缺货')
  // Search only in the dialog, so that a button with the same text on the page behind it can't
  // match.
  const addToCartButton = phone.page.getByRole('dialog').getByText('加入购物车')
  await addToCartButton.tap()
  await phone.expectText('库存不足')
  await phone.tap('胡桃色 2050×850')
  // One more than the 12 doors in stock. Leaving the field reduces the quantity to 12, which the
  // order at the end confirms.
  await phone.page.getByLabel('数量').fill('13')
  await phone.page.getByLabel('数量').blur()
  await phone.expectText('到达库存上限')
  await addToCartButton.tap()
  await phone.tap('去结算')

  // Order the doors on credit.
  await phone.tap('结算')
  await phone.expectText('请选择商品')
  // Choose only the oak doors. The order must then contain a single line, and the other door stays
  // out of the price.
  await phone.page.getByRole('checkbox', { name: '橡木套装门' }).tap()
  await phone.expectText('11046')
  await phone.tap('结算')
  await phone.tap('立即赊账')
  await phone.expectText('请选择地址')
  await phone.tap('请填写您的收货信息')
  await phone.tap(/木器巷/)
  await phone.expectText('默认180天')
  await phone.tap('请选择账期')
  await phone.tap('60天')
  await phone.tap('确认')
  await choosePicture(phone, '添加上传图片')
  // The order of the taps matters: 12 doors become 11 and then 12 again. Starting with 增加 would
  // exceed the stock.
  for (const button of ['减少', '增加']) await phone.tap(button)
  // Leaving a form that has been filled in asks first, and 继续填写 has to keep everything that was
  // entered.
  await phone.tap('返回')
  await phone.tap('继续填写')
  const previousOrderCount = doorOrders.length
  await phone.tap('立即赊账')
  await phone.tap('下单')
  await phone.expectText('已提交，等待销售方审核')
  expect(doorOrders.length).toBe(previousOrderCount + 1)
  // The price is 12 doors at 920.50 yuan, which makes 11046.00, and the deposit of 3313.80 is 30%
  // of it. The credit time is the chosen 60 days, not the default of 180.
  expect(doorOrders.at(-1)).toMatchObject({
    buyer: 105,
    shop: 3446,
    status: DoorState.toReview,
    order_type: OrderKind.doorsOnCredit,
    credit_time: 60,
    price: '11046.00',
    deposit: '3313.80',
    lines: [{ norm: 55011, count: 12 }],
    order_message_img: [expect.stringMatching(/^\/app\/\w+\.png$/)],
  })
})

test('shows the quantity that the dealer has just typed, and refuses to order locks that were ordered on another phone', async () => {
  // The cart already contains the same lock in another colour.
  doorCart.unshift({ id: 3, personId: 105, brandId: 3448, variantId: 55211, quantity: 1 })
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/doorDupplyChain/buyWood/shoppingCart', { merchantId: 3448, shangjia: 3448 })
  await phone.tap('改数量')
  // There is only one lock of this colour, so reducing the quantity removes it from the cart.
  await phone.tap('减少')
  await phone.expectNoText('拉丝银')
  // A long press on the quantity or the plus button, or a tap on the number, must not slide the delete button under the
  // dealer's finger.
  await phone.page.getByLabel('改数量').dispatchEvent('contextmenu')
  await phone.tap('改数量')
  // From now on the cart is answered with old data, which must not overwrite the quantity that the
  // dealer types.
  setFault({ path: '/api/door/myCar', stale: true })
  await phone.tap('数量')
  await phone.page.getByLabel('增加').dispatchEvent('contextmenu')
  // An open swipe cell is shifted to the left, which means a negative offset in its style.
  expect(await phone.page.locator('.van-swipe-cell__wrapper').getAttribute('style')).not.toMatch(/translate3d\(-/)
  await phone.page.getByLabel('数量').fill('5')
  await phone.page.getByLabel('数量').blur()
  // The other lock was put at the front of the cart, so the last entry is the one being edited.
  // Poll, because the app saves the quantity in the background.
  await expect.poll(() => doorCart.at(-1)!.quantity).toBe(5)
  await phone.tap('全选')
  await phone.tap('结算')
  await phone.expectText('共5件')

  // Meanwhile, the dealer orders the same locks on another phone.
  setFault({ path: '/api/door/myCar' })
  // Empty the array in place, because the server holds the same array and an import can't be
  // reassigned.
  doorCart.length = 0
  await phone.tap('请填写您的收货信息')
  await phone.tap(/木器巷/)
  const previousOrderCount = doorOrders.length
  await phone.tap('立即预定')
  await phone.tap('下单')
  await phone.expectText('商品已不在购物车中，请先查看订单')
  expect(doorOrders).toHaveLength(previousOrderCount)
})

test('lets guests check the delivery address after the login before they pay for a door lock', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/doorDupplyChain/index/goodsDetail', { id: 5521, merchant_id: 3448 })
  await phone.tap('规格')
  await phone.tap('黑色')
  await phone.page.getByRole('dialog').getByText('立即购买').tap()
  // The guest isn't signed in yet, so this tap leads to the login instead of the payment.
  await phone.tap('提交订单')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/doorDupplyChain/cart/makeOrder')
  await phone.expectText('镇中学传达室')
  await phone.waitUntilLoaded()
  // The payment sheet must not open by itself after the login, since the guest has only now seen
  // which address the account provides.
  await phone.expectNoText('微信')
  await phone.tap('提交订单')
  await phone.expectText('微信')
})

test('adds only one door to the cart if the response is lost, and keeps the quantity if the doors are sold out', async () => {
  const phone = await openPhone({ as: '许木匠' })
  await phone.openPage('pages/doorDupplyChain/buyWood/shoppingCart', { merchantId: 3447, shangjia: 3447 })
  await phone.tap('改数量')
  // The server handles the request, but its response never reaches the phone. The app can't know
  // whether the door was added.
  setFault({ path: '/api/door/changeNum', drop: true })
  await phone.tap('增加')
  await phone.expectText('操作可能已成功')
  expect(doorCart[0]!.quantity).toBe(3)
  await expect.poll(() => phone.page.getByLabel('数量').inputValue()).toBe('3')
  // The lost response was intended, so discard the errors that it caused.
  phone.errors.length = 0

  findDoorVariant(doorCart[0]!.variantId)!.inventory = 0
  // The page has to load again to learn that the doors are sold out.
  await phone.page.reload()
  await phone.tap('改数量')
  await phone.tap('增加')
  await phone.expectText('到达库存上限')
  await phone.waitUntilLoaded()
  // The quantity stays at 3. It must neither grow nor drop to the stock of 0.
  expect(doorCart[0]!.quantity).toBe(3)
})

test('lets a salesperson pay for an unpaid order instead of submitting it again', async () => {
  const phone = await openPhone({ as: '陆平' })
  await phone.openPage('pages/doorDupplyChain/agentSell/storecopy', { merchantId: 3446 })
  await phone.tap('桑溪木门厂')
  await phone.tap('烤漆静音门')
  await phone.tap('规格')
  await phone.tap('左开 2050×850')
  await phone.page.getByRole('dialog').getByText('申请赊账').tap()
  await phone.tap('立即预定')
  await phone.expectText('请正确输入订金')
  const deposit = phone.page.getByLabel('订金', { exact: true })
  await deposit.fill('150')
  await phone.tap('请填写您的收货信息')
  await phone.tap(/槐树街/)
  setFault({ path: '/api/door/createOrder', drop: true })
  await phone.tap('立即预定')
  await phone.expectText('网络不太好，可能已下单')
  phone.errors.length = 0
  // The server may have created the order. Another one with a different deposit requires a confirmation.
  await deposit.fill('180')
  await phone.tap('立即预定')
  await phone.expectText('刚才可能已下单')
  await phone.tap('再想想')
  setFault({ path: '/api/door/createOrder' })
  await deposit.fill('150')
  // Count only now, because the lost request may already have created an order. From here on,
  // exactly one more is allowed.
  const previousOrderCount = doorOrders.length
  await phone.tap('立即预定')
  // Although the content is the same as in the lost request, the app still asks, because it
  // doesn't know what became of that request.
  await phone.tap('再次提交')
  await phone.expectText('token')
  await phone.tap('取消')
  // A different deposit would create another order, so the app asks first.
  await deposit.fill('180')
  await phone.tap('立即预定')
  await phone.expectText('订单内容已修改，是否再次下单')
  await phone.tap('再想想')
  // With 150 yuan, the form matches the order that was left unpaid, so the app offers to pay for
  // that one instead of creating another.
  await deposit.fill('150')
  await phone.tap('立即预定')
  await phone.tap('继续付款')
  await phone.expectText('token')
  await phone.tap('支付')
  await phone.expectText('支付成功')
  expect(doorOrders.length).toBe(previousOrderCount + 1)
  expect(doorOrders.at(-1)).toMatchObject({
    salesman: 122,
    status: DoorState.depositPaid,
    order_type: OrderKind.doorsBySalesman,
    deposit: '150.00',
    postage: '0.00',
  })
})

test('reduces the final payment when a salesperson raises the deposit, and lets the consumer pay the deposit in WeChat', async () => {
  const order = doorOrders.find(({ id }) => id === 91013)!
  expect(order).toMatchObject({ order_price: '1980.00', deposit: '600.00', small_balance: '1380.00' })
  const phone = await openPhone({ as: '陆平' })
  await phone.openPage('pages/doorDupplyChain/agentSell/changeMoney', { id: order.id, type: 1 })
  // More than the order price of 1980 yuan, so the server's record must stay as it is.
  await phone.fillIn('请输入订金', '2000')
  await phone.tap('立即支付')
  await phone.expectText('订金不能超过订单金额')
  // The QR code for the payment must stay hidden, because the consumer would pay the old deposit.
  await phone.waitUntilLoaded()
  await phone.expectNoText('修改订金')
  // The final payment is what remains of the price: 1980 minus 700 makes 1280 yuan.
  await phone.fillIn('请输入订金', '700')
  await phone.tap('立即支付')
  await phone.expectText('修改订金')
  expect(order).toMatchObject({ deposit: '700.00', use_deposit: '700.00', small_balance: '1280.00' })

  // The consumer scans the salesperson's QR code with WeChat.
  const consumer = await openPhone({ as: '林小满' })
  await openInWeChatBrowser(consumer, 'pages/doorDupplyChain/agentSell/orderPay', { id: order.id, type: 1 })
  await consumer.tap('立即支付')
  await consumer.tap('微信')
  await consumer.expectText('支付成功')
  expect(order.status).toBe(DoorState.depositPaid)
})

test('saves photos of the measurements immediately, and keeps the amount that the salesperson is typing', async () => {
  const phone = await openPhone({ as: '陆平' })
  await phone.openPage('pages/doorDupplyChain/agentSell/changeMoney', { id: 91014, type: 2 })
  await phone.expectText('确认尺寸图片')
  setFault({ path: '/api/door/orderDetail', delay: 600, stale: true })
  await phone.fillIn('请输入尾款', '12')
  await choosePicture(phone, '添加确认尺寸图片')
  const order = doorOrders.find(({ id }) => id === 91014)!
  // A function, so that each poll reads the current value of the order again.
  const getSavedPhotos = () => order.small_img
  await expect.poll(getSavedPhotos).toMatch(/^\/app\/.*png$/)
  await choosePicture(phone, '添加确认尺寸图片')
  await expect.poll(getSavedPhotos).toMatch(/png.*png$/)
  // The customer could otherwise pay the amount that the salesperson was still typing.
  expect(order.small_balance).toBe('1470.00')
  // The page now reloads the order, while the salesperson enters an amount.
  await phone.fillIn('请输入尾款', '888')
  // Longer than the delay of 600 ms, so the outdated order has arrived by the time the field is
  // checked.
  await phone.page.waitForTimeout(700)
  await phone.waitUntilLoaded()
  expect(await phone.page.getByPlaceholder('请输入尾款').inputValue()).toBe('888')
  setFault({ path: '/api/door/orderDetail' })
  // The app deletes the photo only after the salesperson has confirmed it.
  const deleteButton = phone.page.getByRole('button', { name: '删除' })
  await deleteButton.first().tap()
  await phone.expectText('确定删除第1张图片？')
  expect(getSavedPhotos()).toContain('|')
  // The dialog has a button with the same name, which comes after those of the photos.
  await deleteButton.last().tap()
  // Two photos are joined with a vertical bar, so its disappearance means that one photo is left.
  await expect.poll(getSavedPhotos).not.toContain('|')
})
