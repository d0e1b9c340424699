/*
 * Runs the app in its deployed form and checks what differs from a demonstration: WeChat, location
 * and payments aren't simulated, links from outside are restricted, and features without
 * configuration stay hidden. Pages are reached either through `openPage` or through a complete
 * link built with `pageUrl`, which exercises the treatment of outside links. Several tests start
 * signed out and sign in only when a page demands it. The request log shows which data really
 * reached the server.
 */
import { expect, test } from 'vitest'
import { receivedRequests } from '../server/faults.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { choosePicture, openDeployedApp } from './browser.ts'
import { sampleQueries } from './samples.ts'

test('doesn’t mock WeChat, the location or notifications when it is deployed on an operator’s servers', async () => {
  const phone = await openDeployedApp()
  // The browser reports this position, and the checks below look for the same numbers in the
  // requests: as longitude and latitude for the products, but as `lng` 106.6 and `lat` 29.4 for
  // the delivery fee.
  const coordinates = { longitude: 106.6, latitude: 29.4 }
  await phone.page.context().grantPermissions(['geolocation'])
  await phone.page.context().setGeolocation(coordinates)
  await phone.openPage('pages/my/set/set')
  await phone.signIn('13800000001')
  await phone.tap('微信关联一键认证')
  await phone.expectText('请在手机App里关联微信')

  await phone.openPage('pages/doorDupplyChain/kesto', sampleQueries['pages/doorDupplyChain/kesto'])
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.expectText('请在微信中打开此链接付款')

  await phone.openPage('pages/third_goods/member_card/memberCenter')
  await phone.waitUntilLoaded()
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.tap('微信')
  await phone.expectText('微信小程序打开失败')
  // The failed WeChat attempt must leave the order payable, so the same purchase is completed with
  // the balance.
  await phone.payWithBalance()
  await phone.expectPage('pages/my/order/order')

  await phone.openPage('pages/merchant/fresh/freshList')
  // Returns undefined until the request has been sent, so it has to be polled. `toMatchObject`
  // then compares only the coordinates and ignores the other fields.
  const getProductRequestFields = () => receivedRequests.find(({ path }) => path === '/api/merchant/dailyFresh')?.fields
  await expect.poll(getProductRequestFields, { timeout: 20_000 }).toMatchObject(coordinates)
  // Browsers can't look up addresses either, so users have to enter the address of a place themselves.
  await phone.openPage('pages/wmall/my/setorder/setorder')
  for (const text of ['商品重量', '确认', '在哪里买？？', '选这里']) await phone.tap(text)
  await phone.fillIn('请输入地址', '人民路春风超市')
  await phone.expectNoText('搜索店名或地址')
  for (const text of ['选这里', '就选这里']) await phone.tap(text)
  await phone.expectText('人民路春风超市')
  const findFeeRequest = () => receivedRequests.find(({ path }) => path === '/api/take_food/getPtMoney')
  await expect.poll(findFeeRequest).toMatchObject({ fields: { lat: coordinates.latitude, lng: coordinates.longitude } })
  // Browsers return coordinates without a city, so the website can't accept city vouchers.
  await Promise.all([
    phone.openPage('pages/publicPage/pay', { merchant_id: 12 }),
    // Look for the message while the page is opening. It disappears after three seconds, and a slow machine may need
    // longer to open the page.
    phone.expectText('获取定位失败,无法使用抵扣券'),
  ])

  const requestedPaths = receivedRequests.map(({ path }) => path)
  // An empty log would satisfy the two negative checks below; this one proves that requests were
  // recorded.
  expect(requestedPaths).toContain('/api/NewBornPay/CZ_doPay')
  expect(requestedPaths).not.toContain('/api/user/setCid')
  expect(requestedPaths).not.toContain('/api/user/editInfo')
})

test('ignores links that could make a page show false information, but restores such a page after a reload', async () => {
  const phone = await openDeployedApp()
  const [homePage, orderPage] = ['pages/tabBar/index/index', 'pages/third_goods/confirm_order/confirm_order'] as const
  // Even the complete sample data for an order must be ignored when it arrives through a link.
  const orderLink = `${phone.app}#${pageUrl(orderPage, sampleQueries[orderPage])}`
  const otherUnsafePages = [
    'pages/infomation/report?toUid=102',
    'pages/registration/success?merchant_name=请致电客服',
    'pages/userModule/housekeeping/placeOrder?goodId=101&good_name=四小时深度保洁',
    'pages/doorDupplyChain/kesto?money=100&orderNo=转给王师傅',
  ]
  for (const link of [orderLink, ...otherUnsafePages.map((page) => `${phone.app}#/${page}`)]) {
    // Links that differ only after the “#” don't reload a page that is already open. Passing
    // through a blank page makes the app start afresh for each link.
    await phone.page.goto('about:blank')
    await phone.page.goto(link)
    await phone.expectPage(homePage)
  }
  // If the app is already open, such a link doesn't open anything either.
  await phone.openPage('pages/third_goods/goods/goods', sampleQueries['pages/third_goods/goods/goods'])
  // Changing only the part after the “#” keeps the running app, unlike the loop above. `void`
  // keeps the assigned value from being returned to the test.
  await phone.page.evaluate((url) => void (location.href = url), orderLink)
  await phone.waitUntilLoaded()
  await phone.expectPage('pages/third_goods/goods/goods')
  await phone.tap('立即购买')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/third_goods/goods/goods')
  // Signing in leads back to the product, not on to the order, so the button has to be tapped
  // again. The order page is then opened by the app itself, which is why it survives the reload.
  await phone.tap('立即购买')
  await phone.expectPage(orderPage)
  await phone.page.reload()
  await phone.expectPage(orderPage)
  await phone.openPage('pages/publicPage/successpay')
})

test('shows a scanned certificate under a neutral title, because anybody could link to a forged one', async () => {
  const phone = await openDeployedApp()
  const certificatePage = 'pages/buysellcattle/infoDeil'
  await phone.openPage(certificatePage, sampleQueries[certificatePage])
  await expect.poll(() => phone.page.title()).toBe('图片')
  // The neutral title must also hold when the page is restored rather than newly opened.
  await phone.page.reload()
  await phone.expectPage(certificatePage)
  await expect.poll(() => phone.page.title()).toBe('图片')
})

test('shows the server’s privacy policy and uploads pictures if the app runs on a different host than the server', async () => {
  const phone = await openDeployedApp()
  await phone.openPage('pages/my/set/set')
  // The settings need a signed-in user, so the login page appears instead. After signing in, the
  // app continues to the settings.
  await phone.expectPage('pages/login/login')
  await phone.tap('立即注册')
  await phone.tap('《隐私政策》')
  await phone.page.frameLocator('iframe').getByText('手机号用来登录').waitFor()
  await phone.page.goBack()
  await phone.expectPage('pages/login/register')
  // The first step back leaves the policy for the registration page; this one reaches the login
  // page, where `signIn` can work.
  await phone.page.goBack()
  await phone.signIn('13800000001')
  await phone.expectPage('pages/my/set/set')
  await phone.openPage('pages/infomation/report')
  await choosePicture(phone, '添加')
  // The path in the image's address shows that the page displays the uploaded picture, not just a
  // local preview.
  await phone.topPage.locator('img[src*="/img/app/"]').waitFor()
})

test('hides the hotline, the bank transfer details and the button for adding devices if the operator hasn’t configured them', async () => {
  const phone = await openDeployedApp()
  await phone.openPage('pages/buysellcattle/siliaoorderlist')
  await phone.tap('去登录')
  // Visible text is awaited before each check for missing text, since a page that hasn't rendered
  // yet would pass such a check.
  await phone.expectText('忘记密码')
  await phone.expectNoText(/客服电话/)
  await phone.signIn('13800000003')
  await phone.expectText('线上支付')
  await phone.expectNoText(/线下转款信息/)
  await phone.openPage('pages/zererErav/apcosNav')
  await phone.expectText('我的智能物联')
  await phone.expectNoText('添加设备')
})

test('doesn’t ask for the user’s WeChat identity or a payment again when the user goes back to a paid order', async () => {
  const phone = await openDeployedApp({ VITE_OFFICIAL_ACCOUNT: 'wx7' })
  // The script runs before the app's own code on every page load, including the second visit. It
  // makes the browser look like WeChat's and reports success at once for any call to the bridge.
  await phone.page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} MicroMessenger/8.0` })
    const invoke = (_method: string, _order: object, onResult: (result: object) => void) =>
      onResult({ err_msg: 'pay:ok' })
    Object.assign(window, { WeixinJSBridge: { invoke } })
  })
  const requestedAppIds: string[] = []
  // WeChat returns to the app with a code that identifies the user.
  await phone.page.route('https://open.weixin.qq.com/**', (route) => {
    const query = new URL(route.request().url()).searchParams
    requestedAppIds.push(query.get('appid')!)
    // Plays WeChat's part: the return address comes from the request, gets a code and the
    // unchanged state, and is sent back as a redirect. No request leaves for WeChat.
    const returnUrl = new URL(query.get('redirect_uri')!)
    returnUrl.searchParams.set('code', '7')
    returnUrl.searchParams.set('state', query.get('state')!)
    return route.fulfill({ status: 302, headers: { location: returnUrl.href } })
  })
  const link = `${phone.app}#${pageUrl('pages/doorDupplyChain/kesto', sampleQueries['pages/doorDupplyChain/kesto'])}`
  await phone.page.goto(link)
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.expectNoText('立即支付')
  // On an iPhone, the page that requested the identity stays in the history, and loads again when the user goes back.
  await phone.page.goto('about:blank')
  await phone.page.goto(link)
  await phone.expectText('支付成功')
  await phone.expectNoText('立即支付')
  // One entry after two visits proves that the identity was requested once, and its value shows
  // that the configured account was used.
  expect(requestedAppIds).toEqual(['wx7'])
})
