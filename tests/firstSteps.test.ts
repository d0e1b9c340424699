/*
 * Plays through whole user journeys in a browser, from the home tab to registration, payment and
 * chat. The tests work on both sides at once: they tap and type through the object that
 * `openPhone` returns, and they import the server's modules to inject faults, push chat messages
 * and read the recorded SMS codes and requests. A fault therefore has to be set before the step
 * that triggers the request, and a code can only be read after the app has asked for it. Tests
 * that provoke failures empty `phone.errors` at the end, so that the expected errors don't remain
 * in the list.
 */
import { expect, test } from 'vitest'
import { sendChatMessage } from '../server/chat.ts'
import { receivedRequests, resetFaultsAndRequests, setFault } from '../server/faults.ts'
import { sentSms } from '../server/sms.ts'
import { openPhone, recordAnnouncements } from './browser.ts'

/**
 * Reads the newest message at the time of the call, so call it only once the app shows the page
 * for the code. Without any message it returns the text "undefined" instead of throwing.
 */
const getLastSmsCode = () => String(sentSms.at(-1)?.code)

test('shows the sections of the home tab with all their pictures', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/tabBar/index/index')
  for (const section of ['扫一扫', '全部分类', '天天上新', 'Lumaro惠选']) await phone.expectText(section)
  // A picture that is still loading also has a width of 0, so measuring earlier would report
  // pictures that are fine.
  await phone.waitUntilLoaded()
  const pictureWidths = await phone.topPage.locator('img').evaluateAll((images: HTMLImageElement[]) => {
    // Pictures further down only load when the user scrolls to them.
    const requestedImages = images.filter((image) => image.loading !== 'lazy' || image.complete)
    return requestedImages.map((image) => image.naturalWidth)
  })
  // An empty list would pass the check for zeros below, so this first makes sure that at least 11
  // pictures were measured.
  expect(pictureWidths.length).toBeGreaterThan(10)
  // A picture that couldn't be loaded has no width.
  expect(pictureWidths).not.toContain(0)
})

test('loads the first banner of the home tab before the others, so that it appears sooner on a slow network', async () => {
  const phone = await openPhone()
  // Opening another tab first gets the app running, so that the hold is in place before the home
  // tab requests its banners.
  await phone.openPage('pages/tabBar/my/my')
  const sendRequests = await phone.holdRequests('**/img/hero/**')
  await phone.openPage('pages/tabBar/index/index')
  const banners = phone.topPage.locator('.banner img')
  // The held picture may not have a size yet, so wait for the element to exist rather than to be
  // visible.
  await banners.first().waitFor({ state: 'attached' })
  expect(await banners.count()).toBe(1)
  sendRequests()
  // The other two banners are only added after the first picture has arrived, so the count goes
  // from 1 to 3 with a short delay.
  await expect.poll(() => banners.count()).toBe(3)
})

test('shows the logo until the styles have loaded, even if they fail to load at first', async () => {
  const phone = await openPhone()
  let requestCount = 0
  // The counter rises before the comparison, so requests 1 and 2 are aborted and request 3 goes
  // through.
  await phone.page.route('**/assets/first-*.css', (route) => (++requestCount < 3 ? route.abort() : route.continue()))
  await phone.page.goto(phone.app)
  // The next two checks describe the time between the second failure and the third attempt. They
  // read the page at once instead of waiting, because waiting would let the retry succeed.
  await expect.poll(() => requestCount).toBe(2)
  expect(await phone.page.getByLabel('Lumaro').isVisible()).toBe(true)
  expect(await phone.page.locator('.page').count()).toBe(0)
  await phone.expectText('扫一扫')
  // The styles of pages have to come later, because they override these styles.
  expect(await phone.page.evaluate(() => document.styleSheets[0]?.href)).toContain('/first-')
  phone.errors.length = 0
})

test('submits a guest’s report once the guest has registered, and lets the new user reset the password', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/infomation/report', { toUid: 102 })
  const reportField = phone.topPage.locator('textarea')
  await reportField.fill('卖假货')
  await phone.tap('提交')
  // The app has to remember the report from here on, through the registration, until it can send
  // it as the new user.
  await phone.expectPage('pages/login/login')
  // Register a new account.
  await phone.tap('立即注册')
  await phone.fillIn('请输入手机号码', '13900001234')
  await phone.tap('下一步')
  // Without the consent, the app stays on this page and sends the user no further, so the same
  // button is tapped again after the consent.
  await phone.expectText('请先同意隐私政策')
  await phone.tap('我已同意并阅读')
  await phone.tap('下一步')
  await phone.expectPage('pages/login/code')
  await phone.fillIn('请输入验证码', getLastSmsCode())
  await phone.tap('下一步')
  await phone.expectPage('pages/login/resetpawd')
  await phone.fillIn('请输入密码', 'abc123')
  // The last two digits are swapped, so the passwords have the same length and only a comparison
  // of their content can tell them apart.
  await phone.fillIn('请再次请输入密码', 'abc132')
  await phone.tap('我已同意并阅读')
  await phone.tap('确认并登录')
  await phone.expectText('两次密码不一致')
  await phone.fillIn('请再次请输入密码', 'abc123')
  // The server creates the account, but the response is lost.
  await phone.dropResponses()
  await phone.tap('确认并登录')
  await phone.expectText('网络不太好，请稍后再试')
  await phone.deliverResponses()
  // This repeats a registration that the server has already carried out. It has to log the user
  // in, not fail because the number is already registered.
  await phone.tap('确认并登录')
  await phone.expectPage('pages/tabBar/index/index')
  // The text alone proves little, because the guest's attempt may have carried it too. The same
  // request must also have the code 1.
  const isReportSent = receivedRequests.some(
    ({ code, fields }) => code === 1 && Object.values(fields).includes('卖假货'),
  )
  expect(isReportSent).toBe(true)

  // Reset the password.
  await phone.openPage('pages/login/login')
  // From here the user passes through the same code and password pages as during the registration,
  // but ends up on the profile tab instead of the home tab.
  await phone.tap('忘记密码')
  await phone.expectPage('pages/login/register')
  await phone.fillIn('请输入手机号码', '13900001234')
  await phone.tap('我已同意并阅读')
  await phone.tap('下一步')
  await phone.expectPage('pages/login/code')
  await phone.fillIn('请输入验证码', getLastSmsCode())
  await phone.tap('下一步')
  await phone.expectPage('pages/login/resetpawd')
  await phone.fillIn('请输入密码', 'neu456')
  await phone.fillIn('请再次请输入密码', 'neu456')
  await phone.tap('确认并登录')
  await phone.expectPage('pages/tabBar/my/my')

  // Only the new password is accepted.
  await phone.openPage('pages/login/login')
  await phone.tap('我已同意并阅读')
  await phone.fillIn('请输入手机号码', '13900001234')
  await phone.fillIn('请输入密码', 'abc123')
  await phone.tap('登录')
  await phone.expectText(/密码/)
  // Only the password is typed again. The phone number and the consent have to survive the refused
  // login.
  await phone.fillIn('请输入密码', 'neu456')
  await phone.tap('登录')
  await phone.expectPage('pages/tabBar/my/my')
})

test('keeps the user logged in if the server can’t be reached, but not if the login has expired', async () => {
  const phone = await openPhone({ as: '林小满' })
  // A dropped request gets no answer at all, so the app can't know whether the login is still
  // valid. The refusal further down is an answer.
  setFault({ path: '/api/user/userInfo', drop: true })
  const memberPage = 'pages/third_goods/member_card/memberCenter'
  await phone.openPage(memberPage)
  await phone.expectPage(memberPage)
  // The page stays open but shows the user as a guest, because the profile hasn't arrived.
  await phone.expectText('游客')
  resetFaultsAndRequests()
  // Imitates the user's return to the app, which makes it request the profile again, this time
  // with success.
  await phone.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await phone.expectText('林小满')

  // The server reports an expired login, which is the only error that logs the user out.
  setFault({ path: '/api/user/userInfo', refuse: 'token已过期' })
  await phone.page.reload()
  await phone.expectPage('pages/login/login')
  phone.errors.length = 0
})

test('lets a user scan a shop’s code, pay the shop and write a review', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/tabBar/index/index')
  await phone.tap('扫一扫')
  // The code contains a full web address. The app has to open the page named after the `#` within
  // itself and pass on the `merchant_id`.
  await phone.fillIn('二维码内容', 'http://town/index/school/index/#/pages/publicPage/pay?merchant_id=12')
  await phone.tap('打开')
  await phone.expectPage('pages/publicPage/pay')
  // The keys add up to 12.5, the amount that the payment sheet shows below.
  for (const key of ['1', '2', '·', '5']) await phone.tap(key)
  await phone.tap('确认')
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  await phone.expectText('12.5')
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
  await phone.tap('评价')
  await phone.expectPage('pages/publicPage/evaluate/evaluate')
  await phone.tap('发表评论')
  await phone.expectText('请评级')
  // The index starts at 0, so this taps the fourth star, which gives 4.0.
  await phone.page.locator('.van-rate__item').nth(3).tap()
  await phone.expectText('4.0分')
  await phone.fillIn('请输入你的评论', '手艺好，送得也快')
  await phone.tap('发表评论')
  await phone.expectText('评价成功')
})

test('lets two users chat until one of them blocks the other', async () => {
  const customer = await openPhone({ as: '林小满' })
  const merchant = await openPhone({ as: '周德海' })
  // The merchant's list is open before the customer writes, so the message has to reach it without
  // a reload.
  await merchant.openPage('pages/tabBar/information/information')
  await merchant.expectText('林小满')
  await customer.openPage('pages/tabBar/information/information')
  await customer.tap('周德海')
  await customer.expectPage('pages/infomation/HM-chat')
  await customer.waitUntilLoaded()
  // The tags must appear as typed on both phones, which shows that neither treats a message as
  // HTML.
  await customer.topPage.locator('textarea').fill('今天的米还有吗 <b>急</b>')
  await customer.tap('发送')
  await customer.expectText('今天的米还有吗 <b>急</b>')
  await merchant.expectText('今天的米还有吗 <b>急</b>')
  await merchant.tap('今天的米还有吗 <b>急</b>')
  // The customer first receives a message from another user, which doesn't belong in the open chat.
  sendChatMessage(103, 101, '牛肉到了')
  await merchant.topPage.locator('textarea').fill('有，给你留着')
  await merchant.tap('发送')
  await customer.expectText('有，给你留着')
  // The other user's message was sent before this reply. Once the reply is visible, the earlier
  // message has had its chance to appear, so no further waiting is needed.
  expect(await customer.topPage.getByText('牛肉到了').count()).toBe(0)

  // The customer sends an emoji.
  await customer.page.getByLabel('表情').tap()
  await customer.page.locator('.van-swipe-item img').first().tap()
  await customer.tap('发送')
  await expect.poll(() => merchant.topPage.locator('.bubble img').count()).toBe(1)

  // A right click opens the same buttons as a swipe.
  await merchant.page.getByLabel('返回').last().tap()
  await merchant.topPage.getByText('林小满').click({ button: 'right' })
  // The recording has to start before the tap, or it could miss the announcement. The exact
  // comparison below also fails if the app announces the block twice.
  const getAnnouncements = await recordAnnouncements(merchant)
  await merchant.tap('拉黑')
  await merchant.expectText('黑名单(1)')
  await expect.poll(getAnnouncements).toEqual(['已拉黑林小满'])
  await customer.topPage.locator('textarea').fill('在吗')
  // The customer opens the app on another phone, which disconnects the first phone from the chat. The first phone keeps
  // the typed text.
  const otherPhone = await openPhone({ as: '林小满' })
  await otherPhone.startApp()
  await customer.expectText('点击重连')
  await customer.tap('发送')
  await customer.expectText('聊天连接已断开')
  await customer.tap('点击重连')
  await customer.expectNoText('点击重连')
  // Nothing is typed again before this tap. The server's answer about the block therefore also
  // shows that the text survived the lost connection.
  await customer.tap('发送')
  await customer.expectText('对方已拉黑，无法发送消息')
  await merchant.tap('黑名单(1)')
  await merchant.expectPage('pages/infomation/black-list')
  await merchant.topPage.getByText('林小满').click({ button: 'right' })
  await merchant.tap('恢复')
  await merchant.expectText('黑名单为空')
})

test('opens news, search results, the city list, all categories and external websites', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/index/news')
  await phone.tap('桑溪镇新米开仓')
  await phone.expectPage('pages/index/newsDetail')

  await phone.openPage('pages/publicPage/search/search', { type: 1 })
  await phone.fillIn('请输入关键字进行搜索', '米')
  await phone.tap('确认')
  await phone.expectText('桑溪镇一季稻')
  await phone.tap('店铺')
  await phone.expectText('地址')

  await phone.openPage('pages/publicPage/city_select')
  await phone.fillIn('请输入城市名称', '成都')
  await phone.tap('成都市')
  await phone.openPage('pages/allclassifier/allclassifier')
  await phone.waitUntilLoaded()

  // The address has its own `?` and `&`. If it weren't encoded as a parameter of the page, `b=2`
  // would be cut off.
  await phone.openPage('pages/publicPage/web', { url: `${phone.app}index/index/tiaokuan?a=1&b=2` })
  await expect.poll(() => phone.page.frames().at(-1)?.url()).toContain('?a=1&b=2')
})

test('shows the user’s name even if the first request for the profile failed, whichever tab the user opened first', async () => {
  // Each tab gets a new phone, because only a newly started app makes its first request for the
  // profile.
  for (const tab of ['tabBar/index/index', 'third_goods/cart/cart', 'tabBar/information/information'] as const) {
    // The home tab asks this user to change an old password, but must not block the other tabs.
    const phone = await openPhone({ as: '陈阿婆' })
    setFault({ path: '/api/user/userInfo', drop: true })
    await phone.openPage(`pages/${tab}`)
    await phone.waitUntilLoaded()
    // Setting the path again without a fault lets the next request succeed.
    setFault({ path: '/api/user/userInfo' })
    await phone.tap('我的')
    await phone.expectText('陈阿婆')
    phone.errors.length = 0
  }
})
