/*
 * Checks how the built app behaves in a browser on an operator's servers, where a feature that
 * isn't available or set up must say so or stay hidden. The tests drive the phone that
 * `openPlainFiles` returns, then look at the page or at the requests that the server has received.
 * Where an address has to start the app anew, they visit `about:blank` first, since a change after
 * the `#` alone wouldn't reload the page.
 */
import { expect, test } from 'vitest'
import { receivedRequests } from '../server/faults.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { choosePicture, openPlainFiles } from './browser.ts'
import { samples } from './samples.ts'

test('on an operator’s own servers a browser makes nothing up: no WeChat, no phone’s id, no payment, no place', async () => {
  const phone = await openPlainFiles()
  const here = { longitude: 106.6, latitude: 29.4 }
  // Both the permission and the position must be in place before a page asks for the location, so
  // that the request can carry these coordinates.
  await phone.page.context().grantPermissions(['geolocation'])
  await phone.page.context().setGeolocation(here)
  await phone.open('pages/my/set/set')
  await phone.signIn('13800000001')
  await phone.tap('微信关联一键认证')
  await phone.sees('请在手机App里关联微信')

  await phone.open('pages/third_goods/member_card/memberCenter')
  await phone.settles()
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.tap('微信')
  await phone.sees('微信小程序打开失败')
  await phone.payFromBalance()
  await phone.isAt('pages/my/order/order')

  await phone.open('pages/merchant/fresh/freshList')
  // Returns undefined until the request has arrived, which fails the comparison, so the poll tries
  // again.
  const near = () => receivedRequests.find(({ path }) => path === '/api/merchant/dailyFresh')?.fields
  await expect.poll(near, { timeout: 20_000 }).toMatchObject(here)

  const asked = receivedRequests.map(({ path }) => path)
  // The recorded payment shows that the list works, which gives the two missing requests below
  // their meaning.
  expect(asked).toContain('/api/NewBornPay/CZ_doPay')
  expect(asked).not.toContain('/api/user/setCid')
  expect(asked).not.toContain('/api/user/editInfo')
})

test('a link opens no page that shows what its address says, and the app’s own pages are there again after a reload', async () => {
  const phone = await openPlainFiles()
  const [home, order] = ['pages/tabBar/index/index', 'pages/third_goods/confirm_order/confirm_order'] as const
  const link = `${phone.app}#${pageUrl(order, samples[order])}`
  // These pages show words from their own address, such as an amount of 100 and a payee. Opened
  // from outside, each of them must give way to the home page.
  const others = [
    'pages/infomation/report?toUid=102',
    'pages/registration/success?merchant_name=请致电客服',
    'pages/doorDupplyChain/kesto?money=100&orderNo=转给王师傅',
  ]
  for (const told of [link, ...others.map((page) => `${phone.app}#/${page}`)]) {
    await phone.page.goto('about:blank')
    await phone.page.goto(told)
    await phone.isAt(home)
  }
  await phone.open('pages/third_goods/goods/goods', samples['pages/third_goods/goods/goods'])
  // Changes the address while the app is running, which is a different way in than loading the
  // link. `void` keeps the address from being returned to the test.
  await phone.page.evaluate((there) => void (location.href = there), link)
  await phone.settles()
  await phone.isAt('pages/third_goods/goods/goods')
  await phone.tap('立即购买')
  await phone.signIn('13800000001')
  await phone.isAt('pages/third_goods/goods/goods')
  // The sign-in leads back to the product and not on to the order, so the user has to buy again.
  await phone.tap('立即购买')
  await phone.isAt(order)
  // The same order page that was refused as a link survives a reload, because the app itself has
  // opened it this time.
  await phone.page.reload()
  await phone.isAt(order)
  await phone.open('pages/publicPage/successpay')
})

test('a printed certificate code opens in the browser, but under a neutral title, since anybody can make such a link', async () => {
  const phone = await openPlainFiles()
  const certificates = 'pages/buysellcattle/infoDeil'
  await phone.open(certificates, samples[certificates])
  await expect.poll(() => phone.page.title()).toBe('图片')
  await phone.page.reload()
  await phone.isAt(certificates)
  await expect.poll(() => phone.page.title()).toBe('图片')
})

test('a web build on a host of its own shows the server’s terms to who signs up, and sends his pictures there', async () => {
  const phone = await openPlainFiles()
  await phone.open('pages/my/set/set')
  await phone.isAt('pages/login/login')
  await phone.tap('立即注册')
  await phone.tap('《隐私政策》')
  await phone.page.frameLocator('iframe').getByText('手机号用来登录').waitFor()
  await phone.page.goBack()
  await phone.isAt('pages/login/register')
  await phone.page.goBack()
  await phone.signIn('13800000001')
  await phone.isAt('pages/my/set/set')
  await phone.open('pages/infomation/report')
  await choosePicture(phone, '添加')
  // Waits for a picture with an address on the server, because a mere preview of the chosen file
  // would also look right.
  await phone.top.locator('img[src*="/img/app/"]').waitFor()
})

test('where no payee, hotline or device platform is set, nothing offers to pay, call or reach them', async () => {
  const phone = await openPlainFiles()
  await phone.open('pages/buysellcattle/siliaoorderlist')
  await phone.tap('去登录')
  await phone.sees('忘记密码')
  await phone.misses(/客服电话/)
  await phone.signIn('13800000003')
  await phone.sees('线上支付')
  // The text above must appear first. On a page that is still loading, the missing hotline or bank
  // details would prove nothing.
  await phone.misses(/线下转款信息/)
  await phone.open('pages/zererErav/apcosNav')
  await phone.sees('我的智能物联')
  await phone.misses('添加设备')
})

test('in WeChat, who goes back from a paid order to the page that has asked who pays is neither asked nor paid for again', async () => {
  const phone = await openPlainFiles({ VITE_OFFICIAL_ACCOUNT: 'wx7' })
  // Runs before the page's own scripts on each load, so the app still finds WeChat's browser and
  // its bridge after the redirect. The bridge answers any call with a successful payment.
  await phone.page.addInitScript(() => {
    Object.defineProperty(navigator, 'userAgent', { value: `${navigator.userAgent} MicroMessenger/8.0` })
    const invoke = (_name: string, _order: object, done: (answer: object) => void) => done({ err_msg: 'pay:ok' })
    Object.assign(window, { WeixinJSBridge: { invoke } })
  })
  const asked: string[] = []
  // Plays the part of WeChat's sign-in page: it sends the browser straight back with a code and
  // the same `state`, and notes which account has asked.
  await phone.page.route('https://open.weixin.qq.com/**', (route) => {
    const question = new URL(route.request().url()).searchParams
    asked.push(question.get('appid')!)
    const back = new URL(question.get('redirect_uri')!)
    back.searchParams.set('code', '7')
    back.searchParams.set('state', question.get('state')!)
    return route.fulfill({ status: 302, headers: { location: back.href } })
  })
  const link = `${phone.app}#${pageUrl('pages/doorDupplyChain/kesto', samples['pages/doorDupplyChain/kesto'])}`
  await phone.page.goto(link)
  await phone.tap('立即支付')
  await phone.tap('微信')
  await phone.misses('立即支付')
  // An iPhone keeps the page that has asked, and loads it anew.
  await phone.page.goto('about:blank')
  await phone.page.goto(link)
  await phone.sees('支付成功')
  await phone.misses('立即支付')
  // The page has loaded twice, but has sent the user to WeChat once.
  expect(asked).toEqual(['wx7'])
})
