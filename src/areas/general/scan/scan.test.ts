import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { apiBaseUrl, settings } from '@/common/settings'
import { toast } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { pushUrl, replaceUrl } from '@/runtime'
import { openScanned, scanners } from './openScanned'

vi.mock('@/common/feedback', () => ({ toast: vi.fn(), getToastCloser: () => () => {}, $Loading: vi.fn() }))
vi.mock('@/actions/navigate', async (original) => ({ ...(await original<object>()), $navTo: vi.fn() }))
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  pushUrl: vi.fn(),
  replaceUrl: vi.fn(),
}))

// Printed codes name the web build or the API server, which may be two hosts.
vi.hoisted(() => vi.stubEnv('VITE_WEB_HOST', 'https://web.example.com'))
const host = settings.webHost
const web = `${host}/index/school/index/#`
const pay = '/pages/publicPage/pay?merchant_id=12'
const ticket = '/pages/cloud/hx?id=3&yunba_code=A1&name=青禾'

let staff = 0
beforeEach(() => {
  vi.clearAllMocks()
  staff = 0
  vi.spyOn(api.yunba, 'is_admin').mockImplementation(async () => ({ code: staff, msg: '', data: null }) as never)
  vi.spyOn(api.coupon, 'duihuancode').mockImplementation(async (fields) =>
    fields?.use_code === 'QH88'
      ? ({ code: 1, msg: '', data: { coupon_money: 20 } } as never)
      : ({ code: 0, msg: '兑换码不对', data: null } as never),
  )
})

const done = () =>
  Object.entries({ push: pushUrl, replace: replaceUrl, navigate: $navTo, toast }).flatMap(([name, spy]) =>
    vi.mocked(spy as () => void).mock.calls.map(([target]: unknown[]) => `${name} ${target}`),
  )

test.each<[keyof typeof scanners, string, string]>([
  ['home', web + pay, `push ${pay}`],
  ['scanPage', web + pay, `replace ${pay}`],
  ['mine', web + pay, `push ${pay}`],
  ['home', `${web}/pages/buysellcattle/info?id=5`, 'push /pages/buysellcattle/info?id=5'],
  ['home', `${web}/pages/buysellcattle/infoDeil?datainfo=[{}]`, 'push /pages/buysellcattle/infoDeil?datainfo=[{}]'],
  ['home', `${web}/pages/cardJc/cardJc`, 'push /pages/cardJc/cardJc'],
  ['home', `${host}/index/index/downloadc?id=88`, 'push /pages/buysellcattle/info1?id=88'],
  ['home', `${host}/index/index/downloadb?code=K7`, 'push /pages/my/discount_conpon/discount_conpon?code=K7'],
  ['home', `${apiBaseUrl}/index/index/downloadc?id=88`, 'push /pages/buysellcattle/info1?id=88'],
  ['home', `${apiBaseUrl}/index/index/downloadb?code=K7`, 'push /pages/my/discount_conpon/discount_conpon?code=K7'],
  ['mine', `${host}/index/index/downloadb?code=K7`, `navigate ${host}/index/index/downloadb?code=K7`],
  ['scanPage', `${host}/index/school/index/`, 'navigate /pages/tabBar/index/index'],
  ['scanPage', `${apiBaseUrl}/index/school/index/`, 'navigate /pages/tabBar/index/index'],
  ['home', `${apiBaseUrl}/index/school/index/#/pages/ticket/ticket?type=1`, 'navigate /pages/ticket/ticket?type=1'],
  ['home', '6901234567892', 'navigate 6901234567892'],
  ['home', 'mpwx#gh_1#pages/a', 'navigate mpwx#gh_1#pages/a'],
  [
    'home',
    '/pages/my/integralMall/cancelAfterVerification?id=4',
    'navigate /pages/my/integralMall/cancelAfterVerification?id=4',
  ],
  // No page behind a "#", none of the app, or one that would pretend that something was paid.
  ['home', '/pages/buysellcattle/info1?id=5', 'toast /pages/buysellcattle/info1?id=5'],
  ['home', `${web}/pages/publicPage/payday`, `toast ${web}/pages/publicPage/payday`],
  ['home', '/pages/nowhere', 'toast /pages/nowhere'],
  ['home', '/pages/publicPage/successpay?type=12', 'toast /pages/publicPage/successpay?type=12'],
  ['mine', '/pages/ticket/tickethxres?type=suc', 'toast /pages/ticket/tickethxres?type=suc'],
  ['mine', '/pages/cloud/hxres?type=suc', 'toast /pages/cloud/hxres?type=suc'],
  // Nor one that takes somebody's money, or sets his password.
  ['home', '/pages/userModule/talent/mine/payamount?id=1', 'toast /pages/userModule/talent/mine/payamount?id=1'],
  ['home', '/pages/userModule/talent/signIn/password', 'toast /pages/userModule/talent/signIn/password'],
  ['home', `${web}/pages/ticket/ticketPay`, `toast ${web}/pages/ticket/ticketPay`],
  ['home', `${web}/pages/ticket/ticket?type=1`, 'navigate /pages/ticket/ticket?type=1'],
  // Nor any that is told more than a record and a short title, however that is written.
  [
    'home',
    '/pages/merchant/necessities/goodsList?id=4&title=预售',
    'navigate /pages/merchant/necessities/goodsList?id=4&title=预售',
  ],
  ['home', '/pages/infomation/HM-chat?%74oUid=102', 'toast /pages/infomation/HM-chat?%74oUid=102'],
  ['mine', `${web}${pay}&x=%5B1%5D`, `toast ${web}${pay}&x=%5B1%5D`],
  // Nor one that would show the words of its address as a notice.
  [
    'home',
    '/pages/tabBar/information/information-details?arr={}',
    'toast /pages/tabBar/information/information-details?arr={}',
  ],
  // It would sign out whoever scans it.
  ['home', '/pages/login/login?url=/pages/my/my', 'toast /pages/login/login?url=/pages/my/my'],
  [
    'home',
    `${web}/pages/publicPage/successpay?x=/pages/cardJc/cardJc`,
    `toast ${web}/pages/publicPage/successpay?x=/pages/cardJc/cardJc`,
  ],
])('%s scans %s', async (scanner, text, expected) => {
  await openScanned(text, scanners[scanner])
  expect(done()).toEqual([expected])
})

test('bus tickets open for station staff only', async () => {
  await openScanned(ticket, scanners.home)
  expect(done()).toEqual(['toast 你不是车站管理人员，不能核销!'])
  vi.mocked(toast).mockClear()
  staff = 1
  await openScanned('/pages/cloud/hxres?type=suc', scanners.home)
  expect(done()).toEqual(['toast /pages/cloud/hxres?type=suc'])
  vi.mocked(toast).mockClear()
  // The first rule that fits holds.
  await openScanned(`${ticket}/pages/buysellcattle/info`, scanners.scanPage)
  expect(done()).toEqual([`navigate ${ticket}/pages/buysellcattle/info`])
})

test('an exchange code is redeemed, or the refusal shown', async () => {
  expect(await openScanned(`${web}/pages/tabBar/index/index?code=QH88`, scanners.home)).toBe(20)
  expect(await openScanned(`${web}/pages/tabBar/index/index?code=QH89`, scanners.home)).toBeUndefined()
  expect(done()).toEqual(['toast 兑换码不对'])
})

test('what the scan page does not know is for people who are signed in', async () => {
  const texts = ['/pages/my/integralMall/cancelAfterVerification?id=4', '6901234567892']
  for (const text of texts) await openScanned(text, scanners.scanPage)
  expect(vi.mocked($navTo).mock.calls).toEqual(texts.map((text) => [text, true]))
})
