import { readFileSync } from 'node:fs'
import type { Http2ServerRequest } from 'node:http2'
import type { AddressInfo } from 'node:net'
import { preview } from 'vite'
import { expect, inject, test } from 'vitest'
import { Phone } from '../scripts/phone.ts'
import { payments as booked } from '../server/pay.ts'
import { receivedRequests, setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

const payment = '/api/NewBornPay/CZ_doPay'
const payments = () => receivedRequests.filter(({ path, code }) => path === payment && code === 1).length
const handed = ({ page }: Phone) => page.evaluate(() => window.lumaro.getMockCalls('miniProgram').length)

async function buyMembership(phone: Phone) {
  await phone.open('pages/third_goods/member_card/memberCenter')
  await phone.settles()
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.sees('付款')
}

test('two quick taps hand an order over once, and it goes there again only if the buyer says so', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.tapFast('微信')
  await phone.sees('微信小程序')
  expect(await handed(phone)).toBe(1)
  await phone.page.getByRole('button', { name: '取消', exact: true }).tap()
  await phone.misses('付款')
  await phone.tap('开通会员')
  await phone.tap('微信')
  // Memberships don't stand among the orders.
  await phone.tap('看账单')
  await phone.isAt('pages/my/check/check')
  expect(await handed(phone)).toBe(1)
})

test('after a login that had ended, the buyer goes on where he was', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  setFault({ path: payment, refuse: 'token已过期' })
  await phone.payFromBalance()
  await phone.signIn('13800000001')
  await phone.isAt('pages/third_goods/member_card/memberCenter')
  expect(await phone.top.locator('[aria-checked=true]').innerText()).toContain('白银会员')

  setFault({ path: payment, delay: 300 })
  await phone.tap('开通会员')
  await phone.payFromBalance()
  await phone.isAt('pages/my/order/order')
  expect(payments()).toBe(1)
})

test('who goes back and forward while he pays finds it paid', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.open('pages/tabBar/my/my')
  await buyMembership(phone)
  setFault({ path: payment, delay: 2000 })
  await phone.payFromBalance()
  await phone.page.goBack()
  await phone.isAt('pages/tabBar/my/my')
  await phone.page.goForward()
  await phone.isAt('pages/third_goods/member_card/memberCenter')
  await phone.isAt('pages/my/order/order')
  expect(payments()).toBe(1)
})

test('two quick taps open a sheet and leave it open', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.tap('关闭')
  await phone.misses('付款')
  await phone.tapFast('开通会员')
  await phone.page.waitForTimeout(600)
  await phone.sees('付款')
})

test('a payment whose answer is lost arrives once', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  // A connection that has been used before is what a browser would try again on.
  setFault({ path: payment, refuse: '系统繁忙' })
  await phone.payFromBalance()
  await phone.sees('系统繁忙')
  setFault({ path: payment, drop: true })
  await phone.tap('开通会员')
  await phone.payFromBalance()
  await phone.sees('不知道付成了没有')
  expect(payments()).toBe(1)
  phone.errors.length = 0
})

test('who has paid and doesn’t get to the next page is asked before he pays the same again', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.page.route(/\/assets\/(order|successpay)-.*\.js/, (route) => route.abort())
  await phone.payFromBalance()
  await phone.sees('网络不太好，请稍后再试')
  await phone.misses('网络不太好，请稍后再试')
  await phone.tap('开通会员')
  await phone.payFromBalance()
  await phone.sees('再付一次会再扣一次钱。')
  expect(payments()).toBe(1)
  phone.errors.length = 0
})

test('whoever taps twice in WeChat, or gets no answer there and tries again, has paid once', async () => {
  const phone = await openPhone({ as: '林小满' })
  await buyMembership(phone)
  await phone.tap('微信')
  await phone.sees('微信小程序')
  const paid = () => booked.filter(({ personId, paidAt }) => personId === 101 && paidAt).length
  const before = paid()
  await phone.lose()
  await phone.tapFast('支付')
  await phone.sees('没有收到付款结果，再点一次支付')
  await phone.release()
  await phone.tap('支付')
  await phone.isAt('pages/publicPage/successpay')
  expect(paid()).toBe(before + 1)
})

test('what a browser sends again by itself, since a connection by HTTP/2 has broken, is paid once', async () => {
  const direct = await openPhone()
  // Key and certificate of this one server, and good for nothing else.
  const own = readFileSync('tests/localhost.pem')
  const keys: unknown[] = []
  const front = await preview({
    configFile: false,
    logLevel: 'silent',
    build: { outDir: inject('built') },
    preview: {
      port: 0,
      host: 'localhost',
      https: { key: own, cert: own },
      proxy: { '/': { target: direct.app, ws: true } },
    },
    plugins: [
      {
        name: 'breaks-once',
        configurePreviewServer({ middlewares }) {
          middlewares.use((request, _, next) => {
            const { session } = (request as unknown as Http2ServerRequest).stream ?? {}
            if (request.url === payment && keys.push(request.headers['idempotency-key']) === 1) {
              setTimeout(() => session!.destroy(), 300)
            }
            next()
          })
        },
      },
    ],
  })
  const { port } = front.httpServer.address() as AddressInfo
  const phone = new Phone(direct.page, `https://localhost:${port}/`, direct.devtools)
  await phone.devtools.send('Security.setIgnoreCertificateErrors', { ignore: true })
  // Only a connection that was used before is taken for one that may just have been closed: here by the login.
  await phone.open('pages/my/set/set')
  await phone.signIn('13800000001')
  await phone.isAt('pages/my/set/set')
  await buyMembership(phone)
  setFault({ path: payment, delay: 1000 })
  await phone.payFromBalance()
  await phone.isAt('pages/my/order/order')
  expect(keys).toEqual([expect.any(String), keys[0]])
  expect(payments()).toBe(1)
  await phone.page.goto('about:blank')
  // Pictures are at the local server's own address, which knows no https.
  direct.errors.length = 0
  await front.close()
})
