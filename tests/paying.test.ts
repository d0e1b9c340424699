/*
 * Drives payments through the app in a browser page and compares what the user sees with what the
 * server has recorded. Balance payments show up in `receivedRequests`, payments in the mini
 * program in `payments`, and attempts to open WeChat as mock calls inside the page. `setFault`
 * delays, refuses or drops a reply, so a test sets it before the tap that sends the request. The
 * exact counts need a request list without successful payments from earlier tests.
 */
import { readFileSync } from 'node:fs'
import type { Http2ServerRequest } from 'node:http2'
import type { AddressInfo } from 'node:net'
import { preview } from 'vite'
import { expect, inject, test } from 'vitest'
import { Phone } from '../scripts/phone.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { payments } from '../server/pay.ts'
import { toYuan } from '../src/common/money.ts'
import { openPhone } from './browser.ts'

/**
 * The middleware of the HTTP/2 test compares this with the whole request URL, so a query string on
 * the payment request would make it miss the payment.
 */
const paymentPath = '/api/NewBornPay/CZ_doPay'
/**
 * A refused payment doesn't count, but a payment whose reply was dropped does, because the server
 * has recorded it with code 1. One refusal followed by one dropped reply therefore gives 1.
 */
const countSuccessfulPayments = () =>
  receivedRequests.filter(({ path, code }) => path === paymentPath && code === 1).length
const countMiniProgramCalls = ({ page }: Phone) => page.evaluate(() => window.lumaro.getMockCalls('miniProgram').length)

/**
 * Ends when the payment sheet shows 付款, so callers can tap a payment method straight away. It
 * opens the page anew, so a test can call it a second time after a finished payment.
 */
async function buyMembership(phone: Phone) {
  await phone.openPage('pages/third_goods/member_card/memberCenter')
  await phone.waitUntilLoaded()
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.expectText('付款')
}

test('opens the WeChat mini program once after a double tap, and asks before opening it again for the same order', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.tapRepeatedly('微信')
  await phone.expectText('微信小程序')
  expect(await countMiniProgramCalls(phone)).toBe(1)
  // Without `exact`, the name would also match longer button labels that contain 取消.
  await phone.page.getByRole('button', { name: '取消', exact: true }).tap()
  await phone.expectNoText('付款')
  await phone.tap('开通会员')
  // This second tap must lead to a question instead of another call, so the count below is still
  // 1.
  await phone.tap('微信')
  // The user finds memberships among the bills, not among the orders.
  await phone.tap('查看账单')
  await phone.expectPage('pages/my/check/check')
  expect(await countMiniProgramCalls(phone)).toBe(1)
})

test('keeps the chosen membership while the user signs in again, then accepts the payment once', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  setFault({ path: paymentPath, refuse: 'token已过期' })
  await phone.payWithBalance()
  await phone.signIn('13800000001')
  await phone.expectPage('pages/third_goods/member_card/memberCenter')
  // The sign-in has interrupted the purchase. The page must come back with the same card checked,
  // because the test doesn't tap 白银会员 again before it pays.
  expect(await phone.topPage.locator('[aria-checked=true]').innerText()).toContain('白银会员')

  setFault({ path: paymentPath, delay: 300 })
  await phone.tap('开通会员')
  await phone.payWithBalance()
  await phone.expectPage('pages/my/order/order')
  expect(countSuccessfulPayments()).toBe(1)
  // The next payment sheet shows the new balance, although its page doesn't reload the balance.
  await buyMembership(phone)
  // The expected amount comes from the server's data after the payment, converted from cents, so a
  // sheet that still showed the old balance would fail here.
  await phone.expectText(`余额¥${toYuan(findPersonByMobile('13800000001')!.cents)}`)
})

// Each row holds the name for the title, the page and its query, the buttons that lead to the
// payment sheet, the request to hold back, and the mock service that must stay unused.
test.each([
  ['WeChat Pay', 'pages/my/order/order_detail', { id: 5001 }, ['立即付款'], '/api/index/doPay', 'weChatPay'],
  [
    'the WeChat mini program',
    'pages/pay/vxPay',
    { orderId: 6001 },
    ['勾选代表您阅读并同意', '立即支付'],
    '/api/newBornPay/doPayTwo',
    'miniProgram',
  ],
] as const)(
  'doesn’t open %s if the user leaves the page while the payment is being prepared',
  async (_, page, query, buttons, path, weChatService) => {
    const phone = await openPhone({ as: '林小满' })
    // Gives the browser history a page to return to, which the second step back needs.
    await phone.openPage('pages/tabBar/my/my')
    await phone.openPage(page, query)
    for (const button of buttons) await phone.tap(button)
    let deliverReply = () => {}
    // The promise runs its callback at once, so `deliverReply` already is the real `resolve` here.
    // The reply then waits for that call instead of a fixed time, however slow the machine is.
    setFault({ path, delay: new Promise<void>((resolve) => (deliverReply = resolve)) })
    // Starts listening before the tap, because the request could otherwise leave before anybody
    // waits for it.
    const request = phone.page.waitForRequest(`**${path}`)
    await phone.tap('微信')
    await request
    // The first tap on the back button only closes the payment sheet.
    await phone.page.goBack()
    await phone.expectNoText('微信')
    await phone.page.goBack()
    await phone.expectPage('pages/tabBar/my/my')
    deliverReply()
    await phone.waitUntilLoaded()
    expect(await phone.page.evaluate((service) => window.lumaro.getMockCalls(service), weChatService)).toEqual([])
    // Proves that the server did prepare the payment. Without this check, the test would also pass
    // if the preparation had failed and there was nothing to open.
    expect(receivedRequests.findLast((received) => received.path === path)?.code).toBe(1)
  },
)

test('completes a payment once if the user goes back and forward in the meantime', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/tabBar/my/my')
  await buyMembership(phone)
  // The delay must outlast going back and forward, so that the reply arrives after the user has
  // returned.
  setFault({ path: paymentPath, delay: 2000 })
  const paymentRequest = phone.page.waitForRequest(`**${paymentPath}`)
  await phone.payWithBalance()
  // Makes sure that the payment is on its way before the user leaves the page.
  await paymentRequest
  await phone.page.goBack()
  await phone.expectPage('pages/tabBar/my/my')
  await phone.page.goForward()
  await phone.expectPage('pages/third_goods/member_card/memberCenter')
  // Nothing is tapped after the return, so the app itself must move on once the delayed reply
  // arrives.
  await phone.expectPage('pages/my/order/order')
  expect(countSuccessfulPayments()).toBe(1)
})

test('opens the payment sheet after a double tap, and keeps it open', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  // The sheet is already open after `buyMembership`. It has to be closed first, so that the double
  // tap starts without a sheet.
  await phone.tap('关闭')
  await phone.expectNoText('付款')
  await phone.tapRepeatedly('开通会员')
  // If the second tap closed the sheet, the sheet would be gone by now.
  await phone.page.waitForTimeout(600)
  await phone.expectText('付款')
})

test('sends a payment only once if its reply is lost', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  // Browsers only repeat a request by themselves if the connection was used before. So send a request first.
  setFault({ path: paymentPath, refuse: '系统繁忙' })
  await phone.payWithBalance()
  await phone.expectText('系统繁忙')
  setFault({ path: paymentPath, drop: true })
  await phone.tap('开通会员')
  await phone.payWithBalance()
  await phone.expectText('支付结果未知')
  // The refused payment doesn't count and the dropped one does. If the browser or the app had
  // repeated the dropped one, this would be 2.
  expect(countSuccessfulPayments()).toBe(1)
  // The browser has logged an error for each lost response.
  phone.errors.length = 0
})

test('asks before repeating a payment if the page after the first payment didn’t load', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  // Blocks the code of the pages that can follow a payment. The hyphen ends the name, so
  // `order-x.js` is blocked but `order_detail-x.js` still loads.
  await phone.page.route(/\/assets\/(order|successpay)-.*\.js/, (route) => route.abort())
  await phone.payWithBalance()
  await phone.expectText('网络不太好，请稍后再试')
  await phone.expectNoText('网络不太好，请稍后再试')
  await phone.tap('开通会员')
  await phone.payWithBalance()
  await phone.expectText('继续支付将再次扣款。')
  // The question appears before a second payment is sent, so the server still knows one.
  expect(countSuccessfulPayments()).toBe(1)
  // The browser has logged an error for each file that it couldn't load.
  phone.errors.length = 0
})

test('charges the user once after a double tap in WeChat, a lost reply and another attempt', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.tap('微信')
  await phone.expectText('微信小程序')
  const countPaidPayments = () => payments.filter(({ personId, paidAt }) => personId === 101 && paidAt).length
  // Counts from the current state, because this person may already have paid payments in the data.
  const initialCount = countPaidPayments()
  await phone.dropResponses()
  await phone.tapRepeatedly('支付')
  await phone.expectText('未收到支付结果，请稍后重试')
  await phone.deliverResponses()
  // This is the third tap on 支付 for one payment. The first two reached a page that got no replies,
  // so it must find out that the payment is already done.
  await phone.tap('支付')
  await phone.expectPage('pages/publicPage/successpay')
  expect(countPaidPayments()).toBe(initialCount + 1)
})

// Browsers use HTTP/2 only over TLS. So a preview server with a certificate stands between the
// browser and the app, and forwards requests and chat connections.
test('charges the user once if the browser repeats the payment after a broken HTTP/2 connection', async () => {
  const directPhone = await openPhone()
  // Only this test server uses this private key and certificate.
  const keyAndCertificate = readFileSync('tests/localhost.pem')
  // Collects the key of each payment that arrives. Its length also tells the middleware which
  // payment is the first.
  const idempotencyKeys: unknown[] = []
  const httpsServer = await preview({
    configFile: false,
    logLevel: 'silent',
    build: { outDir: inject('built') },
    preview: {
      port: 0,
      host: 'localhost',
      https: { key: keyAndCertificate, cert: keyAndCertificate },
      proxy: { '/': { target: directPhone.app, ws: true } },
    },
    plugins: [
      {
        name: 'break-connection-of-first-payment',
        // Vite calls this hook before it installs its own middlewares, so the key is noted before
        // the proxy takes over the request.
        configurePreviewServer({ middlewares }) {
          middlewares.use((request, _, next) => {
            if (request.url === paymentPath) {
              const isFirstPayment = idempotencyKeys.length === 0
              idempotencyKeys.push(request.headers['idempotency-key'])
              // Reads the session now and not in the timer, because a destroyed stream no longer
              // refers to its session.
              const { session: connection } = (request as unknown as Http2ServerRequest).stream
              // By then the proxy has passed the payment on, while the server still holds back its
              // reply. So the payment counts, but the browser never hears of it on this
              // connection. The repeated request is left alone.
              if (isFirstPayment) setTimeout(() => connection!.destroy(), 300)
            }
            next()
          })
        },
      },
    ],
  })
  const { port } = httpsServer.httpServer.address() as AddressInfo
  // Shares the page with `directPhone`, which is why the browser's errors are cleared there at the
  // end.
  const phone = new Phone(directPhone.page, `https://localhost:${port}/`, directPhone.devtools)
  await phone.devtools.send('Security.setIgnoreCertificateErrors', { ignore: true })
  // Browsers only repeat a request by themselves if the connection was used before. The login uses it.
  await phone.openPage('pages/my/set/set')
  await phone.signIn('13800000001')
  await phone.expectPage('pages/my/set/set')
  await buyMembership(phone)
  setFault({ path: paymentPath, delay: 1000 })
  await phone.payWithBalance()
  await phone.expectPage('pages/my/order/order')
  // The browser has sent the payment twice with the same key, so the server charges the user only once.
  expect(idempotencyKeys).toEqual([expect.any(String), idempotencyKeys[0]])
  expect(countSuccessfulPayments()).toBe(1)
  // Leaves the app before the server closes, so that its open connections don't cause further
  // errors.
  await phone.page.goto('about:blank')
  // Pictures can't load, because their URLs lead directly to the local server, which doesn't support HTTPS.
  directPhone.errors.length = 0
  await httpsServer.close()
})
