/*
 * Checks what becomes of a user's action when the login is missing or has expired. Many actions
 * are resumed once the user has signed in, such as a complaint, a chat message or a product for
 * the cart, whereas orders need another tap. The tests work on the server's data directly through
 * the imported modules: they end sessions, remove a shop, and look up carts, messages and received
 * requests. Usually a page is opened first, then the session ends, then a button is tapped, so
 * that the tapped action is what meets the expired login.
 */
import { expect, test } from 'vitest'
import { cart } from '../server/areas/merchants/cart.ts'
import { messages } from '../server/data/chats.ts'
import { people } from '../server/data/people.ts'
import { findProductById } from '../server/data/products.ts'
import { findShopByOwner, shops } from '../server/data/shops.ts'
import { userCoupons } from '../server/data/valueBuy.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { endSessions, createSession } from '../server/sessions.ts'
import { openPhone, type Phone } from './browser.ts'
import { sampleQueries } from './samples.ts'

const homePage = 'pages/tabBar/index/index'
const redeemPage = 'pages/merchant/place_order/new_place_order'

/**
 * Ends the sessions on the server only. The app isn't told, so it still considers the user signed
 * in until it next asks the server. An unknown nickname makes this throw.
 */
const expireLogin = (nickname: string) =>
  endSessions(people.find(({ record }) => record.user_nickname === nickname)!.id)

/**
 * Waits for the last request that the app sends by itself after its start. Otherwise, this request would detect the
 * expired login before the test taps a button.
 */
async function waitForStartupRequests(phone: Phone) {
  await expect.poll(() => receivedRequests.some(({ path }) => path === '/api/user/setCid')).toBe(true)
  await phone.waitUntilLoaded()
}

test('submits a complaint after the user has signed in again because of an expired login', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.startApp()
  await phone.openPage('pages/infomation/report', { toUid: 102 })
  await phone.waitUntilLoaded()
  const complaintField = phone.topPage.locator('textarea')
  await complaintField.fill('卖假货')
  expireLogin('林小满')
  await phone.tap('提交')
  await phone.signIn('13800000001')
  await phone.expectPage(homePage)
  // The server has refused the first request because of the expired login. The second one comes after the new login.
  const complaintRequests = receivedRequests.filter(({ fields }) => JSON.stringify(fields).includes('卖假货'))
  expect(complaintRequests).toHaveLength(2)
})

test('submits a corrected shop application after the merchant has signed in again', async () => {
  const phone = await openPhone({ as: '何老师' })
  await phone.openPage('pages/my/merchans_apply/merchans_apply2')
  const shopNameField = phone.topPage.getByLabel('商户名称').first()
  await shopNameField.fill('何老师书屋')
  expireLogin('何老师')
  await phone.tap('重新申请')
  await phone.signIn('13800000008')
  await phone.expectText('提交成功')
  // An attempt from before the new login can contain the same field, so the latest request is the
  // one to check.
  const submittedForm = receivedRequests.findLast(({ fields }) => 'merchant_name' in fields)?.fields
  expect(submittedForm).toMatchObject({ merchant_name: '何老师书屋' })
})

test('asks a merchant with an expired login to sign in only once', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.startApp()
  // Unlike in the tests above, the login ends before the page is opened, so the page's own loading
  // runs into it. Several requests may be refused, but the user must be asked only once.
  expireLogin('周德海')
  await phone.openPage('pages/appmerchant/index/purchaseVoucher/purchaseVoucher')
  await phone.signIn('13800000002')
  await phone.expectPage('pages/appmerchant/index/purchaseVoucher/purchaseVoucher')
  await phone.waitUntilLoaded()
  await phone.expectNoText('请先登录')
})

test('closes merchant pages for a merchant who has lost the shop since the last visit', async () => {
  const phone = await openPhone({ as: '周德海' })
  const productsPage = 'pages/appmerchant/index/pdm/index_pdm'
  await phone.openPage('pages/tabBar/my/my')
  await phone.openPage(productsPage)
  await phone.expectText('桑溪镇一季稻')
  await phone.page.goBack()
  await phone.expectPage('pages/tabBar/my/my')
  // `indexOf` compares by identity, so this needs the very object from `shops`. With a result of
  // -1, `splice` would remove the last shop instead.
  shops.splice(shops.indexOf(findShopByOwner(102)!), 1)
  // Changing the hash keeps the app running, along with whatever it remembers about the merchant
  // from the first visit.
  await phone.page.evaluate((path) => (location.hash = `#/${path}`), productsPage)
  await phone.expectText('您还不是商户')
  await phone.expectPage('pages/tabBar/my/my')
})

test('returns to the last public page when the user double-taps the back button of the login page', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/index/news')
  await phone.page.goto(`${phone.app}#/pages/my/set/set`)
  await phone.expectPage('pages/login/login')
  await phone.page
    .getByLabel('返回')
    .filter({ visible: true })
    .evaluate((backButton: HTMLElement) => {
      backButton.click()
      backButton.click()
    })
  await phone.expectPage('pages/index/news')
  await phone.waitUntilLoaded()
  // A second step back could take effect late, so the page is checked again after everything has
  // loaded.
  await phone.expectPage('pages/index/news')
})

test('redeems a bus ticket after the station worker has signed in again', async () => {
  const station = await openPhone({ as: '赵大勇' })
  await station.openPage('pages/cloud/hx', sampleQueries['pages/cloud/hx'])
  await station.expectText('确认核销')
  await waitForStartupRequests(station)
  // The session ends immediately before the tap, which leaves no time for another request to
  // discover the expired login first.
  await station.tapRightAfter(() => expireLogin('赵大勇'), '确认核销')
  await station.signIn('13800000004')
  await station.expectText('成功核销')
})

test('makes a reservation after the user has signed in again', async () => {
  const phone = await openPhone({ as: '赵大勇' })
  await phone.openPage('pages/userModule/gift/appointment')
  await phone.expectText('立即预约')
  await waitForStartupRequests(phone)
  await phone.tapRightAfter(() => expireLogin('赵大勇'), '立即预约')
  await phone.signIn('13800000004')
  await phone.expectText('已预约')
})

test('delivers a chat message once after the sender has signed in again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.startApp()
  await phone.openPage('pages/infomation/HM-chat', { toUid: 102, title: '周德海' })
  await phone.waitUntilLoaded()
  expireLogin('林小满')
  await phone.fillIn('说点什么', '还有米吗')
  await phone.tap('发送')
  // The chat stays open and shows this message instead of going to the login page by itself, so
  // the user has to tap it.
  await phone.tap('请先登录，再接着聊')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/infomation/HM-chat')
  // Counts the messages on the server, because the chat can also show a message that hasn't been
  // delivered.
  await expect.poll(() => messages.filter(({ content }) => content === '还有米吗').length, { timeout: 10_000 }).toBe(1)
  await phone.expectNoText('发送失败，点击重发')
})

test('adds a product to the cart once after a guest has double-tapped the button and signed in', async () => {
  const phone = await openPhone()
  const product = findProductById(2103)!
  const getCartLines = () => cart.filter(({ user_id, good_id }) => user_id === 101 && good_id === product.id)
  await phone.openPage('pages/merchant/shop/shop', { id: 11 })
  // Each element around both the product name and the button matches, up to the whole list. The
  // last match in document order is the innermost one, which belongs to this product alone.
  const increaseButton = phone.page
    .locator('.page:not(.away) *', { hasText: product.good_name, has: phone.page.getByLabel('增加') })
    .last()
    .getByLabel('增加')
  // A guest who goes back without signing in has changed their mind, so the cart stays as it is.
  await increaseButton.tap()
  await phone.expectPage('pages/login/login')
  await phone.page.goBack()
  await phone.expectPage('pages/merchant/shop/shop')
  await phone.waitUntilLoaded()
  // The expected array has one entry, so this also fails if the product appears on a second line
  // of the cart.
  expect(getCartLines()).toMatchObject([{ good_num: 1 }])
  await increaseButton.dblclick()
  await phone.signIn('13800000001')
  await phone.expectPage('pages/merchant/shop/shop')
  // The cart already contained one of this product.
  await expect.poll(getCartLines).toMatchObject([{ good_num: 2 }])
  await phone.waitUntilLoaded()
  // If both taps counted, the cart would go from 1 to 3. The second addition could arrive after
  // the check above, so the amount is read again once the page is quiet.
  expect(getCartLines()).toMatchObject([{ good_num: 2 }])
})

test('doesn’t remove a favourite shop if the user taps its favourite button before signing in', async () => {
  const phone = await openPhone()
  // The app doesn't know yet that this shop is already one of the user's favourites.
  await phone.openPage('pages/merchant/shop/shop', { id: 14 })
  await phone.page.getByLabel('收藏').first().tap()
  await phone.signIn('13800000001')
  await phone.expectPage('pages/merchant/shop/shop')
  // The label changes to 取消收藏 once the app knows about the favourite. Replaying the guest's tap
  // after that would remove the shop.
  await phone.page.getByLabel('取消收藏').waitFor()
  await phone.waitUntilLoaded()
  // Neither adding nor removing may reach the server, since the shop is already in the wanted
  // state.
  expect(receivedRequests.filter(({ path }) => /ShopCollect(Add|Del)/.test(path))).toEqual([])
})

test('opens the page that the user tapped before signing in again, unless a different user signs in', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/tabBar/my/my')
  await phone.waitUntilLoaded()
  // The app checks the login whenever the user returns to it.
  const expireLoginAndReturn = async (nickname: string) => {
    expireLogin(nickname)
    await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await phone.waitUntilLoaded()
  }
  await expireLoginAndReturn('林小满')
  // This tap belongs to 林小满, but 周德海 signs in next. He must stay on his own start page instead of
  // being taken to a page that somebody else wanted.
  await phone.tap('收藏')
  await phone.signIn('13800000002')
  await phone.expectPage('pages/tabBar/my/my')
  await phone.expectText('周德海')
  await phone.waitUntilLoaded()
  await phone.expectPage('pages/tabBar/my/my')
  // This time, the same user signs in again.
  await expireLoginAndReturn('周德海')
  await phone.tap('收藏')
  await phone.signIn('13800000002')
  await phone.expectPage('pages/my/collect/collect')
})

test('clears unsent input after a different user has signed in from another browser tab', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/infomation/report', { toUid: 103 })
  await phone.waitUntilLoaded()
  const complaintField = phone.topPage.locator('textarea')
  await complaintField.fill('卖假货')
  // Browser tabs share `localStorage`, so writing a new token and user ID there resembles a login
  // in another tab. The event then makes the app look at them. The token is stored as JSON, the ID
  // as plain text.
  const signInInOtherTab = (userId: number) =>
    phone.page.evaluate(
      ([token, id]) => {
        Object.assign(localStorage, { token_mobile: JSON.stringify(token), user_id: id })
        document.dispatchEvent(new Event('visibilitychange'))
      },
      [createSession(userId), String(userId)],
    )
  // The same user signs in again.
  await signInInOtherTab(101)
  await phone.waitUntilLoaded()
  expect(await complaintField.inputValue()).toBe('卖假货')
  // When a different user signs in, the app reloads.
  const appReload = phone.page.waitForEvent('load')
  await signInInOtherTab(102)
  await appReload
  await phone.expectPage('pages/infomation/report')
  await phone.waitUntilLoaded()
  expect(await complaintField.inputValue()).toBe('')
})

// Each row holds the page, its query, the label of the order button, and the path of the request
// that places the order.
test.each([
  ['pages/groupBuying/groupBuyingForm', { type: 4 }, '立即提交', '/api/door/niuApply'],
  [redeemPage, sampleQueries[redeemPage]!, '确认兑换', '/api/user/createOrderT'],
] as const)(
  '%s: after signing in, a guest has to tap the order button again to place the order',
  async (path, query, button, orderMethod) => {
    // The delivery address only appears after the login, and the user has to see it before ordering.
    const phone = await openPhone()
    // Counts every request to this path, including refused ones, so an order sent too early can't
    // go unnoticed.
    const countOrders = () => receivedRequests.filter((request) => request.path === orderMethod).length
    await phone.openPage(path, query)
    await phone.tap(button)
    await phone.signIn('13800000001')
    await phone.expectPage(path)
    await phone.waitUntilLoaded()
    // The tap from before the login must not be repeated, even after the page has loaded
    // completely.
    expect(countOrders()).toBe(0)
    await phone.tap(button)
    // This page asks for a confirmation first.
    if (path === redeemPage) await phone.tap('兑换')
    await expect.poll(countOrders).toBe(1)
  },
)

test('redeems a coupon for the merchant’s shop after a new login, even if the shop loads slowly', async () => {
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/userModule/discountCoupon/verificationCode')
  // Reads the code from the server's data, so the test keeps working if the sample coupon changes.
  await phone.fillIn('请输入订单核销码下的核验码', userCoupons.find(({ id }) => id === 703)!.code)
  await phone.tap('查询')
  await phone.expectText('确认核销')
  await waitForStartupRequests(phone)
  expireLogin('周德海')
  // Only the request for the shop is slow. After the login, the app knows the user three seconds
  // before it knows the shop, and it must wait for the shop's ID before redeeming the coupon.
  setFault({ path: '/api/merchant/getMerchant', delay: 3000 })
  await phone.tap('确认核销')
  await phone.signIn('13800000002')
  await phone.expectText('成功核销')
  expect(receivedRequests.findLast(({ path }) => path === '/api/coupon/CuponCom')?.fields).toMatchObject({
    merchant_id: 11,
  })
})

test('hides the notices after the login has expired', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/tabBar/information/information')
  await phone.expectText('订单通知')
  expireLogin('林小满')
  // Opening the orders is what makes the app notice the expired login. The notices loaded earlier
  // must be gone when the user comes back.
  await phone.openPage('pages/my/order/order')
  await phone.expectText('请先登录')
  await phone.page.goBack()
  await phone.expectText('暂无消息')
  await phone.expectNoText('订单通知')
})

test('lists the notices after a user with an expired login has signed in again', async () => {
  const phone = await openPhone({ as: '林小满' })
  // Here the login has already expired when the list opens, so no notices have been loaded yet and
  // the list has to load them after the login.
  expireLogin('林小满')
  await phone.openPage('pages/tabBar/information/notify_list', { id: 1 })
  await phone.signIn('13800000001')
  await phone.expectText('两件东西等你评价')
})
