/*
 * Tests what `signIn` does after the server's reply: what it saves, which message it shows and
 * which page it opens. The navigation functions are mocked, so the tests check which of them is
 * called and with which URL. The open pages come from the stack in `history.state`, which
 * `signInWithOpenPages` fills in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { backTo, replaceUrl, switchTab } from '@/runtime'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { signIn } from './signIn'

vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  backTo: vi.fn(),
  replaceUrl: vi.fn(),
  switchTab: vi.fn(),
}))

const login = vi.spyOn(api.user, 'login')
/**
 * The cast lets tests pass replies that the types forbid, such as a success without a token.
 */
const mockLoginReply = (code: number, data: unknown) => login.mockResolvedValue({ code, msg: '说明', data } as never)
const getMerchant = vi
  .spyOn(api.merchant, 'getMerchant')
  .mockResolvedValue({ code: 1, msg: { id: 5 }, data: null } as never)

const credentials = { mobile: '13800000001', password: 'qinghe123' }
const cattlePage = '/pages/buysellcattle/info?id=7'

/** Signs in while the given pages are open. The last one is the page on top. */
async function signInWithOpenPages(...urls: string[]) {
  history.replaceState({ stack: urls.map((url) => [url, url]) }, '')
  const finished = signIn(credentials)
  // The fake clock stands still by itself, so awaiting `signIn` first would never end if it waits
  // for a timer.
  await vi.advanceTimersByTimeAsync(1000)
  await finished
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  localStorage.clear()
  store.$reset()
  mockLoginReply(1, { token: 't', user_info: { id: 1 } })
})
afterEach(() => vi.useRealTimers())

test('saves the token, loads the merchant and opens the profile tab after the login', async () => {
  await signInWithOpenPages()
  // The merchant comes from the reply's `msg`, not from its `data`, which is null here.
  expect(store).toMatchObject({ login: true, userInfo: { id: 1, isWholesale: 0 }, merchantInfo: { id: 5 } })
  expect(storage.get('token_mobile')).toBe('t')
  expect(toast).toHaveBeenCalledWith('说明')
  expect(switchTab).toHaveBeenCalledWith('pages/tabBar/my/my')
})

const [orderPage, profileTab, registerPage] = ['/pages/my/order', '/pages/tabBar/my/my', '/pages/login/register']
const getLoginUrl = (returnUrl: string) => `/pages/login/login?url=${encodeURIComponent(returnUrl)}`

// In the second case, the login page on top has no return URL, so it must come from the login page
// further down. In the third, no page has one, and the page below the login pages is the target.
test.each([
  ['after a login', [orderPage, getLoginUrl(orderPage)], orderPage],
  ['after a registration', [orderPage, getLoginUrl(orderPage), registerPage, '/pages/login/login'], orderPage],
  ['after a password reset', [profileTab, registerPage, '/pages/login/resetpawd'], profileTab],
])('returns to the page that required the login %s', async (_name, pages, expected) => {
  vi.mocked(backTo).mockResolvedValueOnce(true)
  await signInWithOpenPages(...pages)
  expect(backTo).toHaveBeenCalledExactlyOnceWith(expected)
  expect(switchTab).not.toHaveBeenCalled()
})

test('replaces all login pages with a page that is not open yet, or with the profile tab', async () => {
  vi.mocked(replaceUrl).mockResolvedValueOnce(true)
  await signInWithOpenPages(profileTab, getLoginUrl(cattlePage), registerPage)
  // Going back to the lowest login page first means that replacing it leaves no login page behind.
  expect(backTo).toHaveBeenLastCalledWith(getLoginUrl(cattlePage))
  expect(replaceUrl).toHaveBeenCalledWith(cattlePage)
  expect(switchTab).not.toHaveBeenCalled()
  // If the page can't be opened, the profile tab is the last resort.
  vi.mocked(replaceUrl).mockResolvedValueOnce(false)
  await signInWithOpenPages(profileTab, getLoginUrl(cattlePage))
  expect(switchTab).toHaveBeenCalled()
})

// The second reply reports success but contains no token, so it must count as a failure too, with
// a message of the app's own.
test.each([
  [0, null, '说明'],
  [1, {}, '登录失败，请稍后再试'],
])('does not sign the user in if the reply has code %s and data %o', async (code, data, message) => {
  mockLoginReply(code, data)
  await signInWithOpenPages()
  expect(toast).toHaveBeenCalledWith(message)
  expect(store.login).toBe(false)
  expect(getMerchant).not.toHaveBeenCalled()
  expect(switchTab).not.toHaveBeenCalled()
})

test('opens no other page if the user has left the login page in the meantime', async () => {
  const finished = signIn(credentials)
  await vi.advanceTimersByTimeAsync(500)
  // Another page comes to the top halfway through the second that the other tests allow for the
  // whole login.
  stack.top = { id: 'another' } as never
  await vi.advanceTimersByTimeAsync(500)
  await finished
  expect(switchTab).not.toHaveBeenCalled()
})
