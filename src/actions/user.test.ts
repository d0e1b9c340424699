import { beforeEach, expect, test, vi } from 'vitest'
import { api, AbortedError } from '@/api'
import { storage } from '@/common/storage'
import { retryFailedRequests } from '@/common/failedRequests'
import { chat, store } from '@/store'
import { $getUserInfo, getOwnShopParams, restoreLoginAndChat, restoreLogin, waitForUser } from './user'

vi.mock('@/runtime', () => ({ push: vi.fn() }))
const userInfo = vi.spyOn(api.user, 'userInfo')
const getMerchant = vi.spyOn(api.merchant, 'getMerchant')
const openChat = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
const answer = (id?: number, code = 1) => ({ code, msg: '', data: id ? { id } : null }) as never

beforeEach(() => {
  store.forgetUser()
  storage.set('token_mobile', 'first')
  store.login = true
  userInfo.mockReset().mockResolvedValue(answer(1))
  getMerchant.mockReset().mockResolvedValue({ code: 1, msg: { id: 5 }, data: null } as never)
  openChat.mockClear()
})

test.each([$getUserInfo, restoreLogin])('a late answer does not bring back who has left', async (load) => {
  let arrive!: (answer: never) => void
  userInfo.mockReturnValue(new Promise((resolve) => (arrive = resolve)) as never)
  const loading = load()
  store.loginIn({ token: 'second', user_info: { id: 2 } })
  arrive(answer(1))
  await loading
  expect(store.userInfo).toEqual({ id: 2 })
  store.forgetUser()
  expect(store).toMatchObject({ login: false, userInfo: {} })
})

test('what was lost at the start is asked for again until it is known, once at a time', async () => {
  userInfo.mockRejectedValueOnce(new AbortedError('lost'))
  await expect(waitForUser()).rejects.toBeInstanceOf(AbortedError)
  expect(store.login).toBe(true)
  restoreLoginAndChat()
  restoreLoginAndChat()
  await waitForUser()
  expect(userInfo).toHaveBeenCalledTimes(2)
  expect(store).toMatchObject({ userInfo: { id: 1 }, merchantInfo: { id: 5 } })
  expect(openChat).toHaveBeenCalled()
  await waitForUser()
  expect(userInfo).toHaveBeenCalledTimes(2)
})

test('a server that is busy signs nobody out, and takes nobody his shop', async () => {
  userInfo.mockResolvedValueOnce(answer(undefined, 0))
  getMerchant.mockResolvedValueOnce({ code: 0, msg: '系统繁忙' } as never)
  await expect(waitForUser()).rejects.toBeInstanceOf(AbortedError)
  expect(store).toMatchObject({ login: true, merchantKnown: false })
  await waitForUser()
  expect(store).toMatchObject({ login: true, userInfo: { id: 1 }, merchantInfo: { id: 5 } })
})

test('a word that comes in place of a shop is none', async () => {
  getMerchant.mockResolvedValueOnce({ code: 1, msg: '成功', data: null } as never)
  await waitForUser()
  expect(store.merchantInfo).toEqual({})
})

test('a busy server takes no request the number of the shop', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  // Pages ask, too, all in the same bad moment.
  for (const [later, merchantKnown] of [
    [0, false],
    [100, false],
    [3000, true],
  ] as const) {
    vi.setSystemTime(Date.now() + later)
    getMerchant.mockResolvedValueOnce({ code: 0, msg: '系统繁忙' } as never)
    await waitForUser()
    expect(store).toMatchObject({ merchantKnown, merchantInfo: {} })
  }
  vi.useRealTimers()
  expect(await getOwnShopParams()).toEqual({ merchant_message_id: 5 })
  await getOwnShopParams()
  expect(getMerchant).toHaveBeenCalledTimes(4)
})

test('a server that is down is left in peace, but asked at once for whoever needs the login', async () => {
  vi.useFakeTimers()
  const watching = setInterval(restoreLoginAndChat, 3000)
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)
  const asked = async (what: () => unknown) => {
    userInfo.mockClear()
    await what()
    await vi.advanceTimersByTimeAsync(0)
    return userInfo.mock.calls.length
  }
  storage.set('token_mobile', 'down')
  userInfo.mockRejectedValue(new AbortedError('down'))
  const inAnHour = await asked(() => pass(60))
  expect(inAnHour).toBeGreaterThan(20)
  expect(inAnHour).toBeLessThan(70)
  expect(await asked(() => restoreLogin().catch(() => {}))).toBe(1)
  expect(await asked(retryFailedRequests)).toBe(1)
  expect(await asked(restoreLoginAndChat)).toBe(0)
  // Somebody else has signed in.
  storage.set('token_mobile', 'another')
  expect(await asked(restoreLoginAndChat)).toBe(1)
  // The pages that he opens don't make him wait longer.
  for (let page = 0; page < 9; page++) await restoreLogin().catch(() => {})
  expect(await asked(() => pass(0.15))).toBeGreaterThan(0)

  userInfo.mockResolvedValue(answer(1))
  await pass(3)
  expect(store.userInfo.id).toBe(1)
  clearInterval(watching)
  vi.useRealTimers()
})
