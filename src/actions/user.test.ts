/*
 * Runs the loading and restoring of the user and merchant against the real store, with the
 * requests and the opening of the chat replaced. Tests queue replies, let `./user` process them,
 * and then compare the store or the number of requests. `beforeEach` resets the store, the token
 * and the replies, but not the failures that `./user` remembers per token, so the pause test
 * brings tokens of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api, AbortedError } from '@/api'
import { retryFailedRequests } from '@/common/failedRequests'
import { storage } from '@/common/storage'
import { chat, store } from '@/store'
import { $getUserInfo, getOwnShopParams, restoreLoginAndChat, restoreLogin, waitForUser, waitForUserOnly } from './user'

vi.mock('@/runtime', () => ({ push: vi.fn() }))
const userInfo = vi.spyOn(api.user, 'userInfo')
const getMerchant = vi.spyOn(api.merchant, 'getMerchant')
const openChat = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
const createReply = (id?: number, code = 1) => ({ code, msg: '', data: id ? { id } : null }) as never

beforeEach(() => {
  store.forgetUser()
  storage.set('token_mobile', 'first')
  // Comes after `forgetUser`, which sets `login` to false. With a token but no user data, the
  // login still has to be restored.
  store.login = true
  userInfo.mockReset().mockResolvedValue(createReply(1))
  // The merchant arrives in `msg`, where `copyMerchantToStore` looks for it.
  getMerchant.mockReset().mockResolvedValue({ code: 1, msg: { id: 5 }, data: null } as never)
  openChat.mockClear()
})

test.each([$getUserInfo, restoreLogin])('ignores a late reply about a user who has logged out', async (load) => {
  let receiveReply!: (reply: never) => void
  userInfo.mockReturnValue(new Promise((resolve) => (receiveReply = resolve)) as never)
  const loading = load()
  // The token changes between request and reply, so `discardIfUserChanged` drops the reply about
  // user 1.
  store.loginIn({ token: 'second', user_info: { id: 2 } })
  receiveReply(createReply(1))
  await loading
  expect(store.userInfo).toEqual({ id: 2 })
  store.forgetUser()
  expect(store).toMatchObject({ login: false, userInfo: {} })
})

test('retries until the user has loaded, with one request at a time', async () => {
  userInfo.mockRejectedValueOnce(new AbortedError('lost'))
  await expect(waitForUser()).rejects.toBeInstanceOf(AbortedError)
  expect(store.login).toBe(true)
  restoreLoginAndChat()
  restoreLoginAndChat()
  await waitForUser()
  // One lost and one successful request. The calls in between are either paused after the failure
  // or share a running attempt.
  expect(userInfo).toHaveBeenCalledTimes(2)
  expect(store).toMatchObject({ userInfo: { id: 1 }, merchantInfo: { id: 5 } })
  expect(openChat).toHaveBeenCalled()
  await waitForUser()
  expect(userInfo).toHaveBeenCalledTimes(2)
})

test('restores the login if the user has signed in again in another browser tab', async () => {
  await waitForUser()
  // `userInfo` still holds id 1, so only `login` shows that the user must be loaded again.
  // `waitForUser` would do nothing here, because it skips the restore if `login` is false.
  store.login = false
  storage.set('token_mobile', 'second')
  await restoreLogin()
  expect(store).toMatchObject({ login: true, userInfo: { id: 1 } })
})

test('keeps the login and the shop if the server is busy', async () => {
  userInfo.mockResolvedValueOnce(createReply(undefined, 0))
  getMerchant.mockResolvedValueOnce({ code: 0, msg: '系统繁忙' } as never)
  await expect(waitForUser()).rejects.toBeInstanceOf(AbortedError)
  expect(store).toMatchObject({ login: true, merchantKnown: false })
  await waitForUser()
  expect(store).toMatchObject({ login: true, userInfo: { id: 1 }, merchantInfo: { id: 5 } })
})

test('lets the user pay while the user’s merchant doesn’t load', async () => {
  let rejectMerchant!: (error: unknown) => void
  getMerchant.mockReturnValueOnce(new Promise((_resolve, reject) => (rejectMerchant = reject)) as never)
  await waitForUserOnly()
  expect(store).toMatchObject({ userInfo: { id: 1 }, merchantKnown: false })
  rejectMerchant(new AbortedError('lost'))
  // Joins the attempt that has just failed, because `runningRestore` is only cleared in a later
  // microtask.
  await expect(waitForUser()).rejects.toBeInstanceOf(AbortedError)
  await waitForUserOnly()
  expect(userInfo).toHaveBeenCalledTimes(1)

  // Without an id, the user counts as not loaded, so `waitForUserOnly` has to send a request and
  // passes on its failure.
  store.userInfo = {}
  userInfo.mockRejectedValueOnce(new AbortedError('lost'))
  await expect(waitForUserOnly()).rejects.toBeInstanceOf(AbortedError)
})

test('ignores text that the server returns instead of a merchant', async () => {
  getMerchant.mockResolvedValueOnce({ code: 1, msg: '成功', data: null } as never)
  await waitForUser()
  expect(store.merchantInfo).toEqual({})
})

test('loads the shop again for requests that need its id, even if a busy server has reported none', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  // Several pages may ask while the server is busy, so only errors some seconds apart mean that there is no merchant.
  for (const [delay, merchantKnown] of [
    [0, false],
    [100, false],
    [3000, true],
  ] as const) {
    // The delays add up, so the errors arrive 0, 100 and 3100 ms after the clock was first set.
    vi.setSystemTime(Date.now() + delay)
    getMerchant.mockResolvedValueOnce({ code: 0, msg: '系统繁忙' } as never)
    await waitForUser()
    expect(store).toMatchObject({ merchantKnown, merchantInfo: {} })
  }
  vi.useRealTimers()
  expect(await getOwnShopParams()).toEqual({ merchant_message_id: 5 })
  await getOwnShopParams()
  // Three requests come from the loop and one from the first `getOwnShopParams`, which asks again
  // although `merchantKnown` is true. The second call finds id 5 in the store.
  expect(getMerchant).toHaveBeenCalledTimes(4)
})

test('retries less and less often if the server is down, but immediately if a page needs the user', async () => {
  vi.useFakeTimers()
  const interval = setInterval(restoreLoginAndChat, 3000)
  const waitMinutes = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)
  const countRequests = async (run: () => unknown) => {
    userInfo.mockClear()
    await run()
    await vi.advanceTimersByTimeAsync(0)
    return userInfo.mock.calls.length
  }
  storage.set('token_mobile', 'down')
  userInfo.mockRejectedValue(new AbortedError('down'))
  const requestsPerHour = await countRequests(() => waitMinutes(60))
  // Without pauses, a call every 3 seconds could send up to 1200 requests in this hour.
  expect(requestsPerHour).toBeGreaterThan(20)
  expect(requestsPerHour).toBeLessThan(70)
  expect(await countRequests(() => restoreLogin().catch(() => {}))).toBe(1)
  expect(await countRequests(retryFailedRequests)).toBe(1)
  expect(await countRequests(restoreLoginAndChat)).toBe(0)
  // Another user has logged in.
  storage.set('token_mobile', 'another')
  expect(await countRequests(restoreLoginAndChat)).toBe(1)
  // Requests from pages don't make the pause longer.
  for (let page = 0; page < 9; page++) await restoreLogin().catch(() => {})
  // 0.15 minutes are 9 seconds, or about three ticks of the interval. The pause after this token's
  // first failure has to end within them, despite the nine failed page requests.
  expect(await countRequests(() => waitMinutes(0.15))).toBeGreaterThan(0)

  userInfo.mockResolvedValue(createReply(1))
  await waitMinutes(3)
  expect(store.userInfo.id).toBe(1)
  clearInterval(interval)
  vi.useRealTimers()
})
