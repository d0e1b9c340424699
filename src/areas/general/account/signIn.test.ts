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
const answer = (code: number, data: unknown) => login.mockResolvedValue({ code, msg: '说明', data } as never)
const loaded = vi.spyOn(api.merchant, 'getMerchant').mockResolvedValue({ code: 1, msg: { id: 5 }, data: null } as never)

const credentials = { mobile: '13800000001', password: 'qinghe123' }
const cattle = '/pages/buysellcattle/info?id=7'

/** With these pages open, the login on top. */
async function run(...pages: string[]) {
  history.replaceState({ stack: pages.map((url) => [url, url]) }, '')
  const done = signIn(credentials)
  await vi.advanceTimersByTimeAsync(1000)
  await done
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  localStorage.clear()
  store.$reset()
  answer(1, { token: 't', user_info: { id: 1 } })
})
afterEach(() => vi.useRealTimers())

test('signing in keeps the token, loads the merchant and opens the mine tab', async () => {
  await run()
  expect(store).toMatchObject({ login: true, userInfo: { id: 1, isWholesale: 0 }, merchantInfo: { id: 5 } })
  expect(storage.get('token_mobile')).toBe('t')
  expect(toast).toHaveBeenCalledWith('说明')
  expect(switchTab).toHaveBeenCalledWith('pages/tabBar/my/my')
})

const [form, tab, register] = ['/pages/my/order', '/pages/tabBar/my/my', '/pages/login/register']
const asked = (url: string) => `/pages/login/login?url=${encodeURIComponent(url)}`

test.each([
  ['where the login was needed', [form, asked(form)], form],
  ['there by way of the registration', [form, asked(form), register, '/pages/login/login'], form],
  ['to what has sent him to a new password', [tab, register, '/pages/login/resetpawd'], tab],
])('whoever signs in comes back %s', async (_name, pages, expected) => {
  vi.mocked(backTo).mockResolvedValueOnce(true)
  await run(...pages)
  expect(backTo).toHaveBeenCalledExactlyOnceWith(expected)
  expect(switchTab).not.toHaveBeenCalled()
})

test('a page that is not open yet takes the place of all login pages, or the mine tab does', async () => {
  vi.mocked(replaceUrl).mockResolvedValueOnce(true)
  await run(tab, asked(cattle), register)
  expect(backTo).toHaveBeenLastCalledWith(asked(cattle))
  expect(replaceUrl).toHaveBeenCalledWith(cattle)
  expect(switchTab).not.toHaveBeenCalled()
  vi.mocked(replaceUrl).mockResolvedValueOnce(false)
  await run(tab, asked(cattle))
  expect(switchTab).toHaveBeenCalled()
})

test.each([
  [0, null, '说明'],
  [1, {}, '没有登录成功，请稍后再试'],
])('code %s with %o signs nobody in', async (code, data, words) => {
  answer(code, data)
  await run()
  expect(toast).toHaveBeenCalledWith(words)
  expect(store.login).toBe(false)
  expect(loaded).not.toHaveBeenCalled()
  expect(switchTab).not.toHaveBeenCalled()
})

test('whoever leaves the login page meanwhile stays where he is', async () => {
  const done = signIn(credentials)
  await vi.advanceTimersByTimeAsync(500)
  stack.top = { id: 'another' } as never
  await vi.advanceTimersByTimeAsync(500)
  await done
  expect(switchTab).not.toHaveBeenCalled()
})
