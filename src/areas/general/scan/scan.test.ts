/*
 * Runs scanned texts through the scanners and checks which single action follows: a page pushed,
 * replaced or navigated to, or a toast. Navigation and toasts are mocked and the two API calls are
 * spied on, while link parsing and page checks stay real. `beforeEach` resets the recorded calls
 * and the staff code, and `getActions` turns the calls into short strings such as `toast 6901` for
 * comparison. The tests after the table cover what it can't show: the staff check, the redeemed
 * amount and the login flag.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $navTo } from '@/actions/navigate'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { apiBaseUrl, settings } from '@/common/settings'
import { pushUrl, replaceUrl } from '@/runtime'
import { openOrRedeemScannedCode, scanners } from './openOrRedeemScannedCode'

// This factory replaces the whole module, so code under test finds only these three exports.
// `createToastCloser` has to return a function, because its callers get a closer from it.
vi.mock('@/common/feedback', () => ({ toast: vi.fn(), createToastCloser: () => () => {}, $Loading: vi.fn() }))
// The spread keeps the other exports real. `$navTo` must come after it, or the original function
// would overwrite the mock.
vi.mock('@/actions/navigate', async (original) => ({ ...(await original<object>()), $navTo: vi.fn() }))
// `parseUrl` stays real here, since the scan code needs it to recognize tab pages. Only the two
// functions that change the page are replaced.
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  pushUrl: vi.fn(),
  replaceUrl: vi.fn(),
}))

// Printed codes contain the URL of the web app or of the API server, so test with two different hosts.
vi.hoisted(() => vi.stubEnv('VITE_WEB_HOST', 'https://web.example.com'))
/**
 * `vi.hoisted` lifts the stub above the imports, so the environment variable is set before any
 * imported module is evaluated. A plain call would run after them.
 */
const host = settings.webHost
/**
 * Ends with "#", so a page path can be appended directly: `web + pay` splits at "#" into the link
 * and the path in `pay`.
 */
const web = `${host}/index/school/index/#`
const pay = '/pages/publicPage/pay?merchant_id=12'
const ticket = '/pages/cloud/hx?id=3&yunba_code=A1&name=青禾'

/** 1 if the user works at the bus station. */
let isStaffCode = 0
// Clearing removes recorded calls, so that one table row can't see the actions of the row before
// it.
beforeEach(() => {
  vi.clearAllMocks()
  isStaffCode = 0
  // Reads `isStaffCode` when the call is made, not when the spy is set up, so a test can turn the
  // user into staff halfway through.
  vi.spyOn(api.yunba, 'is_admin').mockImplementation(async () => ({ code: isStaffCode, msg: '', data: null }) as never)
  // Only QH88 can be redeemed, for 20 yuan. Any other code gets `code: 0` and a message, which has
  // to reach the user as a toast.
  vi.spyOn(api.coupon, 'duihuancode').mockImplementation(async (fields) =>
    fields?.use_code === 'QH88'
      ? ({ code: 1, msg: '', data: { coupon_money: 20 } } as never)
      : ({ code: 0, msg: '兑换码不对', data: null } as never),
  )
})

/**
 * Groups calls by function in the order listed here, not by time, and keeps only the first
 * argument. A test that depends on the second argument of `$navTo` must look at the mock's calls
 * itself.
 */
const getActions = () =>
  Object.entries({ push: pushUrl, replace: replaceUrl, navigate: $navTo, toast }).flatMap(([name, spy]) =>
    vi.mocked(spy as () => void).mock.calls.map(([target]: unknown[]) => `${name} ${target}`),
  )

// Each row holds a scanner, a scanned text and the one action expected. The same text can end
// differently per scanner: `downloadb?code=K7` opens the coupon page from `home`, but `profile`
// knows only payment codes, so it navigates to the link unchanged.
test.each<[keyof typeof scanners, string, string]>([
  ['home', web + pay, `push ${pay}`],
  ['scanPage', web + pay, `replace ${pay}`],
  ['profile', web + pay, `push ${pay}`],
  ['home', `${web}/pages/buysellcattle/info?id=5`, 'push /pages/buysellcattle/info?id=5'],
  ['home', `${web}/pages/buysellcattle/infoDeil?datainfo=[{}]`, 'push /pages/buysellcattle/infoDeil?datainfo=[{}]'],
  ['home', `${web}/pages/cardJc/cardJc`, 'push /pages/cardJc/cardJc'],
  ['home', `${host}/index/index/downloadc?id=88`, 'push /pages/buysellcattle/info1?id=88'],
  ['home', `${host}/index/index/downloadb?code=K7`, 'push /pages/my/discount_conpon/discount_conpon?code=K7'],
  ['home', `${apiBaseUrl}/index/index/downloadc?id=88`, 'push /pages/buysellcattle/info1?id=88'],
  ['home', `${apiBaseUrl}/index/index/downloadb?code=K7`, 'push /pages/my/discount_conpon/discount_conpon?code=K7'],
  ['profile', `${host}/index/index/downloadb?code=K7`, `navigate ${host}/index/index/downloadb?code=K7`],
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
  // Shows the text if there is no page after a "#", if the page doesn't exist, or if it would fake a payment.
  ['home', '/pages/buysellcattle/info1?id=5', 'toast /pages/buysellcattle/info1?id=5'],
  ['home', `${web}/pages/publicPage/payday`, `toast ${web}/pages/publicPage/payday`],
  ['home', '/pages/nowhere', 'toast /pages/nowhere'],
  ['home', '/pages/publicPage/successpay?type=12', 'toast /pages/publicPage/successpay?type=12'],
  ['profile', '/pages/ticket/tickethxres?type=suc', 'toast /pages/ticket/tickethxres?type=suc'],
  ['profile', '/pages/cloud/hxres?type=suc', 'toast /pages/cloud/hxres?type=suc'],
  // Doesn't open pages that take money or set a password.
  ['home', '/pages/userModule/talent/mine/payamount?id=1', 'toast /pages/userModule/talent/mine/payamount?id=1'],
  ['home', '/pages/userModule/talent/signIn/password', 'toast /pages/userModule/talent/signIn/password'],
  ['home', `${web}/pages/ticket/ticketPay`, `toast ${web}/pages/ticket/ticketPay`],
  ['home', `${web}/pages/ticket/ticket?type=1`, 'navigate /pages/ticket/ticket?type=1'],
  // Doesn't open a page if its query contains more than an id and a short title, even if the query is encoded.
  [
    'home',
    '/pages/merchant/necessities/goodsList?id=4&title=预售',
    'navigate /pages/merchant/necessities/goodsList?id=4&title=预售',
  ],
  ['home', '/pages/infomation/HM-chat?%74oUid=102', 'toast /pages/infomation/HM-chat?%74oUid=102'],
  ['profile', `${web}${pay}&x=%5B1%5D`, `toast ${web}${pay}&x=%5B1%5D`],
  // Doesn't open the notice page, which would show any text from the URL as a notice.
  [
    'home',
    '/pages/tabBar/information/information-details?arr={}',
    'toast /pages/tabBar/information/information-details?arr={}',
  ],
  // Doesn't open the login page, which would sign the user out.
  ['home', '/pages/login/login?url=/pages/my/my', 'toast /pages/login/login?url=/pages/my/my'],
  [
    'home',
    `${web}/pages/publicPage/successpay?x=/pages/cardJc/cardJc`,
    `toast ${web}/pages/publicPage/successpay?x=/pages/cardJc/cardJc`,
  ],
])('the "%s" scanner opens the right page for %s', async (scanner, text, expected) => {
  await openOrRedeemScannedCode(text, scanners[scanner])
  // Compares the whole list, so a row also fails if a second action follows, such as a toast after
  // a page was opened.
  expect(getActions()).toEqual([expected])
})

test('opens bus tickets for station staff only', async () => {
  await openOrRedeemScannedCode(ticket, scanners.home)
  expect(getActions()).toEqual(['toast 你不是车站管理人员，不能核销!'])
  // Without this, the refusal would still be in the list that the next expectation compares.
  vi.mocked(toast).mockClear()
  isStaffCode = 1
  // This path contains `/pages/cloud/hx`, so `home` treats it as a bus ticket even though it is
  // another page. Staff get a message instead of that page.
  await openOrRedeemScannedCode('/pages/cloud/hxres?type=suc', scanners.home)
  expect(getActions()).toEqual(['toast 这不是乘车码'])
  vi.mocked(toast).mockClear()
  // If a text matches several rules, the first one counts.
  await openOrRedeemScannedCode(`${ticket}/pages/buysellcattle/info`, scanners.scanPage)
  expect(getActions()).toEqual([`navigate ${ticket}/pages/buysellcattle/info`])
})

test('redeems an exchange code, or shows why the server refuses the code', async () => {
  // The text after `code=` is sent to the server, and `coupon_money` from the reply comes back as
  // the result.
  expect(await openOrRedeemScannedCode(`${web}/pages/tabBar/index/index?code=QH88`, scanners.home)).toBe(20)
  expect(await openOrRedeemScannedCode(`${web}/pages/tabBar/index/index?code=QH89`, scanners.home)).toBeUndefined()
  // One toast for two calls: the successful redemption shows none, and the refused one shows the
  // server's own message.
  expect(getActions()).toEqual(['toast 兑换码不对'])
})

test('the scan page requires a login before it opens other codes', async () => {
  const texts = ['/pages/my/integralMall/cancelAfterVerification?id=4', '6901234567892']
  for (const text of texts) await openOrRedeemScannedCode(text, scanners.scanPage)
  // Checks the complete argument lists, because `true` in second place is what asks for the login.
  expect(vi.mocked($navTo).mock.calls).toEqual(texts.map((text) => [text, true]))
})
