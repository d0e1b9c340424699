import { expect, test } from 'vitest'
import { cart } from '../server/areas/merchants/cart.ts'
import { getCommissions } from '../server/data/commissions.ts'
import { findOrderById, orders } from '../server/data/orders.ts'
import { findPersonById } from '../server/data/people.ts'
import { findProductById, products } from '../server/data/products.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { expectSameAmountInWeChat, findSheetAmount, openPhone, type Phone } from './browser.ts'
import { chooseAddress } from './pickers.ts'

/** Finds a text or a button in the card of an order. */
const findTextInOrderCard = (phone: Phone, orderId: number, text: string) =>
  phone.topPage.locator('.lm-card', { hasText: `#${orderId}` }).getByText(text, { exact: true })

/** Taps a button of the open dialog. */
const tapDialogButton = (phone: Phone, buttonText: string) =>
  phone.page.locator('.van-dialog').getByText(buttonText, { exact: true }).last().tap()

/** Chooses today's date next year as the delivery time. */
async function chooseDeliveryTime(phone: Phone) {
  await phone.tap('配送时间')
  await phone.tap(String(new Date().getFullYear() + 1))
  await phone.tap('下一步')
  await phone.tap('确认')
}

/** Pays in the mock mini program and returns the ID of the new order. */
async function payInWeChat(phone: Phone) {
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.tap('支付')
  await phone.expectNoText('微信小程序')
  return orders[0]!.id
}

test('lets a customer order a takeaway, the shop prepare the meal, and a rider deliver it', async () => {
  const customer = await openPhone({ as: '何老师' })
  await customer.openPage('pages/merchant/shop/shop', { id: 14 })
  await customer.tap('价格确认')
  await customer.expectPage('pages/wmall/shopper/place_order/place_order')
  await customer.expectText('豆浆油条')
  await customer.tap('立即下单')
  await customer.expectText('请选择配送时间')
  // Confirm the suggested time, which is half an hour from now.
  await customer.tap('配送时间')
  await customer.tap('下一步')
  await customer.tap('确认')
  await customer.fillIn('备注', '豆浆不要糖')
  await chooseAddress(customer, '桥头小学传达室')
  await customer.tap('立即下单')
  const id = await payInWeChat(customer)
  const minutesUntilDelivery = (Date.parse(String(findOrderById(id)?.canteen_time)) - Date.now()) / 60_000
  expect(minutesUntilDelivery).toBeGreaterThan(20)
  await customer.expectPage('pages/wmall/my/list/list')
  await customer.openPage('pages/wmall/my/order_detail/order_deteail', { id })
  await customer.expectText('等待骑手接单')

  // A rider accepts the order.
  const rider = await openPhone({ as: '赵大勇' })
  await rider.openPage('pages/wmall/wmaller/index/index')
  await rider.expectText('休息中')
  await rider.page.getByRole('switch').tap()
  await rider.expectText('修改成功')
  await rider.tap('抢单')
  await rider.expectPage('pages/wmall/wmaller/list/list')
  await findTextInOrderCard(rider, id, '抢单').tap()
  // The question covers the order, so it names the order and its address.
  const question = await rider.page.locator('.van-dialog__message').innerText()
  expect(question).toMatch(new RegExp(`^确认抢单？\n#${id}\n.*桥头小学传达室$`))
  await tapDialogButton(rider, '抢单')
  await rider.expectPage('pages/wmall/wmaller/order_detail/order_detail')
  await rider.expectText('外卖 制作中')
  await rider.expectText('桥头小学传达室')
  // A screen reader says which of the two addresses is the restaurant's.
  const route = await rider.topPage.locator('.lm-card').first().ariaSnapshot()
  expect(route).toMatch(/取货地址[^]*桑溪早点铺[^]*配送地址[^]*桥头小学传达室/)

  // The shop prepares the meal.
  const shop = await openPhone({ as: '罗四妹' })
  await shop.openPage('pages/wmall/shopper/list/list')
  // If the order disappeared until the list has loaded again, the merchant could tap the next order by mistake.
  setFault({ path: '/api/order/getOrderList', delay: 1000 })
  await findTextInOrderCard(shop, id, '已做完').tap()
  await findTextInOrderCard(shop, id, '已做完').waitFor({ state: 'hidden' })
  expect(await findTextInOrderCard(shop, id, `#${id}`).count()).toBe(1)
  setFault({ path: '/api/order/getOrderList' })
  await shop.expectText('修改成功，已通知骑手尽快取货')
  await shop.openPage('pages/wmall/shopper/order_detail/order_detail', { id })
  await shop.expectText('备注:豆浆不要糖')

  // The rider delivers the meal.
  await rider.openPage('pages/wmall/wmaller/order_detail/order_detail', { id })
  // Record the call instead of opening the phone's dialler.
  await rider.page.evaluate(() => window.lumaro.setMockResult('call', undefined))
  await rider.tap('联系用户')
  const customersPhone = '13800000008'
  expect(await rider.page.evaluate(() => window.lumaro.getMockCalls('call'))).toEqual([customersPhone])
  await rider.tap('取货')
  await rider.expectText('取货成功')
  await rider.topPage.getByRole('button', { name: '送达', exact: true }).tap()
  await tapDialogButton(rider, '送达')
  await rider.expectText('配送成功')
  // The rider's next stop appears above the delivered meal, although the meal is the newest order.
  await rider.openPage('pages/wmall/wmaller/list/list')
  await rider.tap('已接单')
  await rider.topPage.locator('.lm-card').first().getByText('#5104').waitFor()

  await customer.openPage('pages/wmall/my/list/list')
  await customer.tap('已完成')
  await customer.tap('立即评价')
  await customer.expectPage('pages/publicPage/evaluate/evaluate')
})

test('delivers a dish that a customer has ordered from its own page, and pays the user who shared the dish', async () => {
  const [sharer, customer] = [findPersonById(101)!, await openPhone({ as: '何老师' })]
  await customer.openPage('pages/merchant/commodity/commodity', { id: 2407, distribution_id: sharer.id })
  // After its first start, the app waits a few seconds before it begins to save its state. After a reload, it begins at
  // once.
  await customer.page.reload()
  await customer.tap('立即下单')
  await customer.tap('确认购买')
  await customer.expectPage('pages/wmall/shopper/place_order/place_order')
  // The order page still contains the dish after a restart of the app, at the promotional price.
  await customer.page.reload()
  await customer.expectText('牛肉粉')
  await customer.expectText('合计:¥12.00')
  await chooseDeliveryTime(customer)
  await customer.tap('立即下单')
  const id = await payInWeChat(customer)
  expect(getCommissions(sharer)[0]).toMatchObject({ order_id: id, earned: '0.70' })

  const [shop, rider] = [await openPhone({ as: '罗四妹' }), await openPhone({ as: '赵大勇' })]
  await shop.openPage('pages/wmall/shopper/list/list')
  await shop.expectText(`#${id}`)
  await rider.openPage('pages/wmall/wmaller/list/list')
  await rider.expectText(`#${id}`)
})

test('lets a customer order an errand, and a rider buy and deliver what the customer wants', async () => {
  const customer = await openPhone({ as: '林小满' })
  await customer.openPage('pages/wmall/index/index')
  await customer.fillIn('输入想买的商品，如', '两斤橘子')
  await customer.tap('前往下单')
  await customer.expectPage('pages/wmall/my/setorder/setorder')
  await customer.tap('需要小票')
  await customer.tap('提交订单')
  await customer.expectText('请选择商品重量')
  await customer.tap('商品重量')
  await customer.tap('八公斤内')
  await customer.tap('确认')
  // The phone knows no address for this place, so its name is also its address.
  const place = { name: '人民路春风超市', address: '人民路春风超市', longitude: 106.55, latitude: 29.56 }
  await customer.page.evaluate((result) => window.lumaro.setMockResult('place', result), place)
  await customer.tap('购买')
  await chooseDeliveryTime(customer)
  await customer.expectText('元')
  await customer.tap('提交订单')
  const id = await payInWeChat(customer)
  await customer.expectPage('pages/publicPage/successpay')
  expect(findOrderById(id)).toMatchObject({ order_type: 11, remarks: '两斤橘子,需要小票' })
  await customer.page.getByText('返回', { exact: true }).tap()
  await customer.expectPage('pages/wmall/my/list/list')
  // The order is paid, so the app doesn't warn that the payment may still be on its way.
  await customer.tap('取消订单')
  await customer.expectText('您确认要取消订单吗？')
  await customer.tap('再想想')

  const rider = await openPhone({ as: '赵大勇' })
  await rider.openPage('pages/wmall/wmaller/index/index')
  await rider.page.getByRole('switch').tap()
  await rider.expectText('修改成功')
  await rider.openPage('pages/wmall/wmaller/order_detail/order_detail', { id })
  await rider.tap('抢单')
  await rider.expectText('跑腿 待取货')
  expect(await rider.topPage.getByText('人民路春风超市').count()).toBe(1)
  await rider.tap('取货')
  await rider.expectText('跑腿 配送中')
  await customer.openPage('pages/wmall/my/order_detail/order_deteail', { id })
  await customer.expectText('骑手配送中')
  await rider.topPage.getByRole('button', { name: '送达', exact: true }).tap()
  await tapDialogButton(rider, '送达')
  await rider.expectText('跑腿 已完成')
})

test('lets the shop refuse or accept the refund of a takeaway order', async () => {
  const [customer, shop] = [await openPhone({ as: '林小满' }), await openPhone({ as: '罗四妹' })]
  async function openRefundForm(id: number) {
    await customer.openPage('pages/wmall/my/order_detail/order_deteail', { id })
    await customer.tap('申请退款')
    await tapDialogButton(customer, '申请退款')
    await customer.expectPage('pages/wmall/my/apply/apply')
    await customer.fillIn('请输入退款理由', '等太久了')
  }
  setFault({ path: '/api/take_food/UserRefund', refuse: '现在不能退款' })
  await openRefundForm(5104)
  await customer.tap('确认')
  await customer.expectText('现在不能退款')
  await customer.expectPage('pages/wmall/my/apply/apply')
  setFault({ path: '/api/take_food/UserRefund' })
  await customer.tap('确认')
  await customer.expectText('退款申请中')

  await shop.openPage('pages/wmall/shopper/order_detail/order_detail', { id: 5104 })
  await shop.expectText('退款理由:等太久了')
  await shop.tap('拒绝退款')
  await shop.expectText('已拒绝退款')
  await shop.expectNoText('申请退款中')
  expect(findOrderById(5104)).toMatchObject({ status: 2, takefood_status: 2 })

  // In the sample data, the buyer of this order has already requested a refund.
  await shop.openPage('pages/wmall/shopper/list/list')
  await shop.tap('#5108(申请退款中)')
  await shop.tap('同意退款')
  await tapDialogButton(shop, '同意退款')
  await shop.expectText('已退款')
  await shop.expectNoText('拒绝退款')
})

test('shows the error message and keeps the status if the server refuses a step of the delivery', async () => {
  const [shop, rider] = [await openPhone({ as: '罗四妹' }), await openPhone({ as: '赵大勇' })]
  setFault({ path: '/api/take_food/*Edit*', refuse: '系统忙' })
  setFault({ path: '/api/take_food/edit*', refuse: '系统忙' })
  await shop.openPage('pages/wmall/shopper/list/list')
  await findTextInOrderCard(shop, 5104, '已做完').tap()
  await shop.expectText('系统忙')
  await findTextInOrderCard(shop, 5104, '已做完').waitFor()

  await rider.openPage('pages/wmall/wmaller/index/index')
  await rider.page.getByRole('switch').tap()
  await rider.expectText('系统忙')
  await rider.page.getByRole('switch', { checked: false }).waitFor()
  await rider.openPage('pages/wmall/wmaller/order_detail/order_detail', { id: 5106 })
  await rider.tap('取货')
  await rider.expectText('系统忙')
  await rider.expectText('外卖 待取货')
})

test.each(['配送服务', '到店自取'])(
  '%s: the payment sheet shows the amount that WeChat will charge, as soon as the app knows this amount',
  async (orderType) => {
    let deliverReply = () => {}
    setFault({ path: '/api/take_food/getPsMoney', delay: new Promise<void>((resolve) => (deliverReply = resolve)) })
    // Move the takeaway products in the cart to the member who orders them.
    for (const cartLine of cart) if (cartLine.merchant_message_id === 14) cartLine.user_id = 101
    const member = await openPhone({ as: '林小满' })
    await member.openPage('pages/wmall/shopper/place_order/place_order', { id: 14 })
    await chooseDeliveryTime(member)
    // The delivery to this address costs more than to the first one.
    await chooseAddress(member, '镇中学传达室')
    await member.tap(orderType)
    await member.tap('立即下单')
    await member.expectText('微信')
    // The amount of a delivery depends on the delivery fee, which hasn't loaded yet.
    const isDelivery = orderType === '配送服务'
    expect(await findSheetAmount(member, '付款').count()).toBe(isDelivery ? 0 : 1)
    const feeHint = member.topPage.getByText('餐盒费和配送费')
    expect(await feeHint.allInnerTexts()).toEqual(isDelivery ? ['不含餐盒费和配送费'] : [])

    deliverReply()
    const amount = await expectSameAmountInWeChat(member)
    // The form already shows the same amount, below the total without fees.
    expect(await feeHint.allInnerTexts()).toEqual(isDelivery ? [`加餐盒费和配送费共${amount}`] : [])
  },
)

test('doesn’t show the delivery fee of the previous address if the new fee gets no response', async () => {
  const customer = await openPhone({ as: '何老师' })
  await customer.openPage('pages/wmall/shopper/place_order/place_order', { id: 14 })
  const deliveryFee = customer.topPage.locator('.lm-kv', { hasText: '配送费' })
  await expect.poll(() => deliveryFee.innerText()).toContain('¥')
  setFault({ path: '/api/take_food/getPsMoney', lose: true })
  await chooseAddress(customer, '桥头小学传达室')
  await customer.expectText('网络')
  expect(await deliveryFee.innerText()).toMatch(/–$/)
  customer.errors.length = 0
})

test('doesn’t order products that have disappeared from the cart while the user was adding an address', async () => {
  const customer = await openPhone({ as: '何老师' })
  await customer.openPage('pages/wmall/shopper/place_order/place_order', { id: 14, totalMoney: '22.00' })
  await customer.tap(/何老师（/)
  await customer.tap('添加新地址+')
  await customer.expectPage('pages/my/set/address/add_address')
  cart.length = 0
  await customer.page.goBack()
  await customer.expectText('暂无待结算商品')
})

test('charges for a cart only once if the payment sheet is open on two phones', async () => {
  const phones = [await openPhone({ as: '何老师' }), await openPhone({ as: '何老师' })] as const
  for (const phone of phones) {
    await phone.openPage('pages/wmall/shopper/place_order/place_order', { id: 14 })
    await chooseDeliveryTime(phone)
    await phone.tap('立即下单')
    await phone.expectText('微信')
  }
  const [firstPhone, secondPhone] = phones
  await payInWeChat(firstPhone)
  // People need at least a second to pick up another phone.
  await secondPhone.page.waitForTimeout(1000)
  await secondPhone.tap('微信')
  await secondPhone.expectText('暂无待结算商品')
  await secondPhone.expectNoText('微信')
})

test('lets the customer check the order before the payment if a dish is no longer sold', async () => {
  const customer = await openPhone({ as: '何老师' })
  await customer.openPage('pages/wmall/shopper/place_order/place_order', { id: 14 })
  await chooseDeliveryTime(customer)
  const dishIndex = products.findIndex(({ good_name }) => good_name === '豆浆油条')
  products.splice(dishIndex, 1)
  // The customer returns to the app, and taps the button before the current order has arrived.
  let deliverReply = () => {}
  setFault({ path: '/api/good/goodsList', delay: new Promise<void>((resolve) => (deliverReply = resolve)) })
  await customer.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await customer.tap('立即下单')
  deliverReply()
  await customer.expectText('有商品已下架，请核对订单')
  // The payment sheet doesn't cover the order.
  await customer.tap('立即下单')
  await customer.expectText('微信')
  await customer.page.getByLabel('关闭').filter({ visible: true }).last().tap()
  // The customer adds a portion on another phone.
  cart.find(({ good_id }) => good_id === 2402)!.good_num++
  await customer.tap('立即下单')
  await customer.tap('微信')
  await customer.expectText('购物车有变动，请核对订单')
  findProductById(2402)!.good_price++
  setFault({ path: '/api/good/goodsList', refuse: '系统繁忙' })
  await customer.tap('立即下单')
  await customer.tap('微信')
  await customer.expectText('系统繁忙')
  setFault({ path: '/api/good/goodsList' })
  await customer.expectNoText('系统繁忙')
  await customer.tap('微信')
  await customer.expectText('价格有变动，请核对订单')
  // The customer has ordered the same cart on another phone.
  cart.length = 0
  await customer.tap('立即下单')
  await customer.tap('微信')
  await customer.expectText('暂无待结算商品')
})

test('shows a rider’s accepted orders without a location, and new orders once the phone finds its location again', async () => {
  const rider = await openPhone({ as: '赵大勇' })
  await rider.openPage('pages/wmall/wmaller/index/index')
  await rider.page.evaluate(() => window.lumaro.loseLocation())
  await rider.tap('抢单')
  await rider.expectText('无法获取您的位置')
  await rider.tap('已接单')
  await rider.expectText('#5105')
  // The customer has requested a refund for this order, so nobody should deliver it.
  await rider.expectNoText('#5108')
  await rider.page.evaluate(() => window.lumaro.setLocation(106.55, 29.56))
  await rider.tap('接单大厅')
  await rider.expectText('#5101')
})

test('reports a rider’s location every five minutes, but only while the rider is on duty', async () => {
  const rider = await openPhone({ as: '赵大勇' })
  await rider.page.clock.install()
  await rider.openPage('pages/wmall/wmaller/index/index')
  await rider.expectText('休息中')
  // The server may still return the previous duty status right after a change.
  setFault({ path: '/api/take_food/getTakeUser', stale: true })
  /** Turns the duty switch on or off, and waits for five minutes at the given longitude. */
  async function changeDuty(isOnDuty: boolean, longitude: number) {
    await rider.page.evaluate((value) => window.lumaro.setLocation(value, 29.56), longitude)
    await rider.page.getByRole('switch').tap()
    await (isOnDuty ? rider.expectNoText('休息中') : rider.expectText('休息中'))
    await rider.waitUntilLoaded()
    await rider.page.clock.fastForward('05:00')
    await rider.waitUntilLoaded()
  }
  await changeDuty(true, 106.51)
  await changeDuty(false, 106.52)
  await changeDuty(true, 106.53)
  // The rider returns to the app, and goes off duty before the dashboard has reloaded. The app ignores taps for the
  // first second after the return.
  setFault({ path: '/api/take_food/getTakeUser', delay: 2000 })
  await rider.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await changeDuty(false, 106.54)
  await changeDuty(true, 106.55)
  const getReportedLongitudes = () =>
    receivedRequests.filter(({ path }) => path === '/api/take_food/editlatlng').map(({ fields }) => fields.lng)
  await expect.poll(getReportedLongitudes).toEqual([106.51, 106.53, 106.55])
})
