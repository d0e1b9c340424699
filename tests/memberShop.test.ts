import { expect, test } from 'vitest'
import { memberOrders, placed, returned } from '../server/data/memberOrders.ts'
import { cartLines, findMemberShopProduct, shopMembers } from '../server/data/memberShop.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { completeExternalPayment } from '../server/pay.ts'
import { endSessions } from '../server/sessions.ts'
import { openPhone, type Phone } from './browser.ts'

const findOrderCard = (phone: Phone, text: string) => phone.topPage.locator('.lm-card', { hasText: text })
const findRequests = (method: string) => receivedRequests.filter(({ path }) => path === `/api/vantel/${method}`)
const giftBox = '年货大礼包'

test('sells a gift box for points and money, and lets the staff pick and deliver the order', async () => {
  // The employee who picks the orders deducts points from the member's account.
  const picker = await openPhone({ as: '罗四妹' })
  await picker.openPage('pages/Vantel/index')
  await picker.expectPage('pages/Vantel/merchants/picking')
  await picker.tap('积分扣除')
  await picker.fillIn('搜索', '1380000000')
  await picker.tap('搜索')
  await picker.expectText('输入的手机号有误!')
  await picker.fillIn('搜索', '13800000001')
  await picker.tap('搜索')
  await picker.expectPage('pages/Vantel/merchants/score')
  await picker.tap('扣除积分')
  const keypad = picker.page.locator('.keys')
  // The member has 86 points.
  for (const digit of '87') await keypad.getByText(digit, { exact: true }).tap()
  await keypad.getByText('确认').tap()
  await picker.expectText('积分不足！')
  await keypad.getByLabel('删除').tap()
  await keypad.getByLabel('删除').tap()
  await keypad.getByText('6', { exact: true }).tap()
  // The page shows the remaining points even if the server still returns the old number.
  setFault({ path: '/api/vantel/getUserInfoFoemPhone', stale: true })
  // The second of two quick taps must not deduct the points again.
  await keypad.getByText('确认').evaluate(async (button: HTMLElement) => {
    button.click()
    await new Promise((resolve) => setTimeout(resolve, 250))
    button.click()
  })
  await picker.expectText('扣除成功')
  await expect.poll(() => picker.page.locator('.points').innerText()).toMatch(/^80/)

  // The member orders a gift box, and pays the part that the points don't cover in WeChat.
  const member = await openPhone({ as: '林小满' })
  await member.openPage('pages/Vantel/index')
  await member.expectPage('pages/Vantel/user/index')
  await member.tap('节礼')
  await member.tap(giftBox)
  await member.tap('立即购买')
  await member.tap('配送')
  await member.expectText('青禾县桑溪镇槐树街 20 号二楼')
  // The total includes the delivery fee.
  await member.expectText('¥173.00')
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('积分不足')
  // If the member closes the dialog, the next tap opens it again instead of creating a second order.
  await member.page.goBack()
  await member.expectNoText('积分不足')
  await member.expectNoText('自提')
  await member.tap('确认订单')
  await member.tap('支付93')
  await member.tap('微信')
  await member.expectText('微信小程序')
  await member.page.getByRole('button', { name: '支付', exact: true }).tap()
  await member.expectPage('pages/publicPage/successpay')
  await member.openPage('pages/Vantel/user/my')
  await member.tap('待收货')
  await findOrderCard(member, giftBox).getByText('进行中').waitFor()
  const orders = memberOrders.filter(({ goods }) => goods?.[0]?.good_FullName === giftBox)
  expect(orders.map(({ price, points }) => [price, points])).toEqual([['173.00', 8000]])

  // The order is picked and delivered.
  await picker.openPage('pages/Vantel/merchants/picking')
  await picker.tap('待拣货')
  await findOrderCard(picker, giftBox).getByText('未拣货').tap()
  await picker.tap('确认')
  await findOrderCard(picker, giftBox).waitFor({ state: 'hidden' })

  const deliverer = await openPhone({ as: '赵大勇' })
  await deliverer.openPage('pages/Vantel/index')
  await deliverer.expectPage('pages/Vantel/merchants/distribution')
  await findOrderCard(deliverer, giftBox).getByText('确认发货').tap()
  await deliverer.tap('确认')
  await deliverer.expectText('发货成功')
  await deliverer.tap(/^配送中/)
  await findOrderCard(deliverer, giftBox).getByText('确认送达').tap()
  await deliverer.tap('确认')
  await findOrderCard(deliverer, giftBox).waitFor({ state: 'hidden' })

  await findOrderCard(member, giftBox).tap()
  await member.expectText('会员已收到')
})

test('keeps the cart selection when a quantity changes, and returns the points of a cancelled order', async () => {
  const member = await openPhone({ as: '林小满' })
  await member.openPage('pages/Vantel/user/index')
  await member.waitUntilLoaded()
  await member.tap('购物车')
  await member.page.getByRole('checkbox', { name: '红芸豆 1 公斤' }).tap()
  await member.expectText('6.60')
  const soapRow = member.page.locator('.lm-row', { hasText: '老肥皂' })
  await soapRow.getByLabel('增加').tap()
  // The cart ignores taps until the new quantity is visible.
  await soapRow.getByText('3', { exact: true }).waitFor()
  await member.expectText('合计: ¥9.90')
  await soapRow.getByLabel('减少').tap()
  await soapRow.getByText('2', { exact: true }).waitFor()
  await soapRow.getByLabel('减少').tap()
  await soapRow.getByText('1', { exact: true }).waitFor()
  await soapRow.getByLabel('减少').tap()
  await member.expectText('确认删除')
  await member.tap('再想想')
  // The order contains the last change, even if the server is still saving it.
  setFault({ path: '/api/vantel/addCar', delay: 500, times: 1 })
  await soapRow.getByLabel('增加').tap()
  await member.tap('结算')
  await member.expectPage('pages/Vantel/user/makeOrder')
  await member.expectText('数量: 2')
  // A member who goes back while the app checks the cart doesn't want to order.
  await member.tap('确认订单')
  await member.waitUntilLoaded()
  const previousCartRequests = findRequests('myCar').length
  await member.holdResponses()
  await member.tap('确认')
  await expect.poll(() => findRequests('myCar').length).toBeGreaterThan(previousCartRequests)
  await member.page.goBack()
  await member.expectPage('pages/Vantel/user/shoppingCart')
  await member.deliverResponses()
  await member.waitUntilLoaded()
  expect(findRequests('makeOrder')).toEqual([])
  await member.tap('结算')
  await member.expectPage('pages/Vantel/user/makeOrder')
  // The member has ordered the same cart on another phone.
  cartLines.length = 0
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('商品已不在购物车中，请先查看订单')

  const initialPointsInCents = shopMembers[0]!.cents
  await member.openPage('pages/Vantel/user/goodsDetail', { goodId: 14 })
  await member.tap('立即购买')
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('支付82')
  expect(shopMembers[0]!.cents).toBe(0)
  // If the server refuses to cancel the order, the next tap continues this order instead of creating a second one.
  setFault({ path: '/api/vantel/cancel', refuse: '系统繁忙', times: 1 })
  await member.tap('取消订单')
  await member.expectText('系统繁忙')
  // An order without a status doesn't count as paid.
  setFault({ path: '/api/vantel/orderDetail', damage: ['missing'], fields: ['status'], times: 1 })
  await member.tap('确认订单')
  await member.expectText('暂时查不到订单状态，请先查看订单')
  await member.tap('确认订单')
  await member.expectText('支付82')
  await member.tap('取消订单')
  await member.expectText('取消成功')
  expect(shopMembers[0]!.cents).toBe(initialPointsInCents)

  // A member who leaves before the server replies still learns that the order has reserved points.
  let sendReply = () => {}
  setFault({ path: '/api/vantel/makeOrder', delay: new Promise<void>((resolve) => (sendReply = resolve)) })
  const orderRequest = member.page.waitForRequest(/makeOrder/)
  await member.tap('确认订单')
  await member.tap('确认')
  await orderRequest
  await member.page.goBack()
  await member.expectPage('pages/Vantel/user/goodsDetail')
  sendReply()
  await member.expectText('支付82')
  await member.tap('取消订单')
  await member.expectText('取消成功')
  await member.expectPage('pages/Vantel/user/goodsDetail')
  await member.tap('立即购买')

  // After the member has paid in WeChat and gone back, the app doesn't create the same order again, either.
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('支付82')
  completeExternalPayment({ order_type: 23, orderId: memberOrders.at(-1)!.id }, findPersonByMobile('13800000001'))
  await member.page.goBack()
  await member.expectNoText('支付82')
  await member.tap('确认订单')
  await member.expectText('下单成功,请勿重复提交')
  await member.tap('查看订单')
  await member.expectPage('pages/Vantel/user/stayGoods')
  const ordersOfThisProduct = memberOrders.filter(({ short }) => short === 8200)
  expect(ordersOfThisProduct.map(({ status }) => status)).toEqual([returned, returned, placed])
})

test('orders the quantity that is in the cart, even if it was changed on another page or phone', async () => {
  const member = await openPhone({ as: '林小满' })
  const soapInCart = cartLines.find(({ productId }) => productId === 7)!
  await member.openPage('pages/Vantel/user/shoppingCart')
  await member.waitUntilLoaded()
  await member.tap('首页')
  // The cart still shows the old quantity after the member has added a third piece.
  setFault({ path: '/api/vantel/myCar', stale: true, times: 1 })
  await findOrderCard(member, '老肥皂').getByLabel('加入购物车').tap()
  await member.expectText('加入购物车')
  await member.tap('购物车')
  await member.tap('结算')
  await member.expectPage('pages/Vantel/user/makeOrder')
  await member.expectText('数量: 3')

  // The member tries again after the server has refused the order.
  setFault({ path: '/api/vantel/makeOrder', refuse: '系统繁忙' })
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('系统繁忙')
  setFault({ path: '/api/vantel/makeOrder' })
  // The page first loads the cart again.
  const orderButton = member.topPage.getByRole('button', { name: '确认订单' })
  await expect.poll(() => orderButton.getAttribute('aria-busy')).toBe('false')
  await member.tap('确认订单')
  await member.expectText('确认下单')
  soapInCart.quantity = 5
  await member.tap('确认')
  await member.expectText('价格或数量有变动，请核对后下单')
  await member.expectText('数量: 5')
  await member.page.goBack()
  await member.expectText('合计: ¥29.00')

  // The cart counts from the quantity that it shows, until it has loaded the current one.
  soapInCart.quantity = 1
  await member.topPage.locator('.lm-row', { hasText: '老肥皂' }).getByLabel('增加').tap()
  await member.expectText('合计: ¥19.10')
  await member.tap('结算')
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('下单成功')
  const orderedQuantities = memberOrders.at(-1)!.goods!.map(({ good_num }) => Number(good_num))
  expect(orderedQuantities).toEqual([2, 1])
})

test('shows the price that a member pays, even if it has changed since the product page or the order form was opened', async () => {
  const member = await openPhone({ as: '林小满' })
  const honey = findMemberShopProduct(3)!
  const changePriceAndReturn = async (price: string) => {
    honey.retailprice = price
    await member.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await member.expectText(`¥${price}`)
  }
  await member.openPage('pages/Vantel/user/goodsDetail', { goodId: honey.id })
  await member.expectText('¥46.50')
  await changePriceAndReturn('56.50')
  setFault({ path: '/api/vantel/getUserInfo', refuse: '系统繁忙' })
  await member.tap('立即购买')
  await member.expectPage('pages/Vantel/user/makeOrder')
  await member.expectText('¥56.50')
  setFault({ path: '/api/vantel/getUserInfo' })
  await changePriceAndReturn('66.50')
  // The member can choose a delivery without having seen the shop's home page.
  await member.expectText('配送')
  await member.tap('确认订单')
  await member.expectText('确认下单')
  honey.retailprice = '76.50'
  setFault({ path: '/api/vantel/goodsDetail', refuse: '系统繁忙' })
  await member.tap('确认')
  await member.expectText('系统繁忙')
  setFault({ path: '/api/vantel/goodsDetail' })
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('价格或数量有变动，请核对后下单')
  await member.expectText('¥76.50')
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('下单成功')
  expect(memberOrders.at(-1)!.price).toBe('76.50')
})

test('offers a retry if the membership doesn’t load, and shows the remaining points after an order', async () => {
  const member = await openPhone({ as: '林小满' })
  const [userTypePath, memberInfoPath] = ['/api/vantel/checkUserType', '/api/vantel/getUserInfo']
  setFault({ path: userTypePath, drop: true })
  await member.openPage('pages/Vantel/index')
  await member.expectText('网络不太好')
  setFault({ path: userTypePath })
  setFault({ path: memberInfoPath, drop: true })
  await member.tap('重试')
  await member.expectPage('pages/Vantel/user/index')
  await member.waitUntilLoaded()
  await member.tap('我的')
  await member.expectText('会员信息加载失败')
  setFault({ path: memberInfoPath })
  await member.tap('重试')
  const pointsLabel = member.page.locator('.card b')
  await expect.poll(() => pointsLabel.innerText()).toBe('86')

  await member.tap('桑溪新米 5 公斤')
  await member.tap('立即购买')
  await member.tap('确认订单')
  await member.tap('确认')
  await member.expectText('下单成功')
  await member.page.locator('.van-dialog').getByText('返回').tap()
  await member.expectPage('pages/Vantel/user/goodsDetail')
  await member.page.goBack()
  await expect.poll(() => pointsLabel.innerText()).toBe('46.1')
  // The browser has logged an error for each lost response.
  member.errors.length = 0
})

test('hides the order form of the previous user after a different user has signed in', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/Vantel/user/shoppingCart')
  await phone.waitUntilLoaded()
  await phone.tap('结算')
  await phone.expectText('红芸豆 1 公斤')
  endSessions(101)
  await phone.tap('确认订单')
  await phone.tap('确认')
  await phone.signIn('13800000002')
  await phone.expectPage('pages/tabBar/my/my')
  await phone.expectText('周德海')
  await phone.page.goBack()
  await phone.expectNoText('红芸豆 1 公斤')
})
