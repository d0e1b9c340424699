/*
 * Exercises the `api` proxy and the request code behind it, with the global `fetch` replaced by
 * one shared mock. A test first chooses the reply with `mockReply` or a failure, then calls an API
 * method, and then checks the returned value, the sent request or the number of calls. What a
 * request leaves behind, such as an uncertain outcome or the login, affects the next one, so the
 * order of calls within a test matters. The hooks reset the mock of `fetch` and `localStorage`
 * between tests; spies, fake clocks and the page stack are left to the tests that use them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as feedback from '@/common/feedback'
import { storage } from '@/common/storage'
import { $on } from '@/runtime/events'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { stack } from '@/runtime/stack'
import { api, withErrorToast, common, isLoginExpired, AbortedError, NoResponseError } from '.'
import { mayReplyBeStale } from './staleData'

const mockFetch = vi.fn<typeof fetch>()
/**
 * Builds a new `Response` per call, because a body can be read only once and many tests send
 * several requests. `fields` comes last, so it can replace `msg` and `data`.
 */
const mockReply = (code: number, fields = {}) =>
  mockFetch.mockImplementation(async () => Response.json({ code, msg: '不行', data: null, ...fields }))
/**
 * Needs at least one earlier call of `fetch`: the `!` only satisfies the type checker, and the
 * destructuring throws without a call. Without `init`, the method counts as GET, as it does for
 * `fetch` itself.
 */
const getLastRequest = () => {
  const [url, init] = mockFetch.mock.lastCall!
  return { path: new URL(String(url)).pathname, method: init?.method ?? 'GET', init, body: init?.body }
}

beforeEach(() => void vi.stubGlobal('fetch', mockFetch))
// Spies on `askYesNo` keep their calls here, which is why later tests that count questions start
// with `mockClear`.
afterEach(() => {
  vi.unstubAllGlobals()
  mockFetch.mockReset()
  localStorage.clear()
})

test('posts the params and the token to the path of the method', async () => {
  mockReply(1, { data: [1] })
  storage.set('token_mobile', 'mine')
  const params = { page: 1, now_time: 5 }
  const callback = vi.fn()
  expect((await api.user.get_kill_goodList(params, callback)).data).toEqual([1])
  expect(getLastRequest()).toMatchObject({ path: '/api/Good/get_kill_goodList', method: 'POST' })
  expect(JSON.parse(String(getLastRequest().body))).toEqual({ page: 1, now_time: 5, token: 'mine' })
  expect(new Headers(getLastRequest().init?.headers).get('token')).toBe('mine')
  // The callback gets the reply wrapped in another object, so the code is in `data.code`, whereas
  // the promise resolves to the reply itself.
  expect(callback.mock.lastCall![0].data.code).toBe(1)
  // The token must be added to a copy. A page may keep its parameter object and send it again
  // after another login.
  expect(params).toEqual({ page: 1, now_time: 5 })
})

test('sends no token with `getWithoutToken`', async () => {
  mockReply(1, { data: [1] })
  storage.set('token_mobile', 'mine')
  expect((await common.getWithoutToken('/api/UserNew/getNewsList', { uid: 5 })).data).toEqual([1])
  expect(String(mockFetch.mock.lastCall![0])).toMatch(/getNewsList\?uid=5$/)
  expect(getLastRequest().init?.headers).toBeUndefined()
})

test('uses each prefetched response once, and sends a new request if the prefetch has failed', async () => {
  mockReply(1, { data: ['new'] })
  // The key is the path followed directly by the JSON body. A `Map` finds it only if the text is
  // identical, including the order of the fields.
  const path = '/api/ad/AdList{"type":1,"token":""}'
  const loadBanners = async () => (await api.user.AdList({ type: 1 })).data
  window.prefetched = new Map([[path, Promise.resolve(Response.json({ code: 1, msg: '', data: ['prefetched'] }))]])
  expect(await loadBanners()).toEqual(['prefetched'])
  expect(await loadBanners()).toEqual(['new'])
  window.prefetched = new Map([[path, Promise.reject(new TypeError('lost'))]])
  expect(await loadBanners()).toEqual(['new'])
})

test('sends the token of the talent portal, except in requests about the user of the app', async () => {
  mockReply(1)
  storage.set('token_mobile', 'mine')
  storage.set('talent_token', 'talent')
  // Waits for the reply before reading the request, since a method whose path isn't loaded yet
  // calls `fetch` only after the catalogue has arrived. Returns the token of the header and of the
  // body, which must agree.
  const getSentTokens = async (request: Promise<unknown>) => {
    await request
    return [new Headers(getLastRequest().init?.headers).get('token'), JSON.parse(String(getLastRequest().body)).token]
  }
  expect(await getSentTokens(api.user.getAddressList({}))).toEqual(['talent', 'talent'])
  expect(await getSentTokens(api.user.userInfo())).toEqual(['mine', 'mine'])
  expect(await getSentTokens(api.merchant.getMerchant())).toEqual(['mine', 'mine'])
})

test('applies `_setMethod` to a single request', async () => {
  mockReply(0)
  const callback = vi.fn()
  // With code 0, a GET request skips the callback, while the POST request below runs it. That
  // second call also shows that the HTTP method has returned to its default.
  await api._setMethod('get').user.userInfo({}, callback)
  expect(getLastRequest().method).toBe('GET')
  expect(callback).not.toHaveBeenCalled()
  await api.user.userInfo({}, callback)
  expect(getLastRequest().method).toBe('POST')
  expect(callback).toHaveBeenCalledOnce()

  mockFetch.mockClear()
  expect(await api._setMethod('FormData').user.userInfo()).toBe(false)
  expect(mockFetch).not.toHaveBeenCalled()
  const photo = { file: new Blob(['x']), name: 'photo' }
  // @ts-expect-error The app uploads no files with these methods, so none of them declares the field `file`.
  await api._setMethod('FormData').user.checkAd({ id: 1, file: photo })
  // The file is sent under its own `name`, so the form has the key `photo` and no key `file`.
  expect([...(getLastRequest().body as FormData).keys()]).toEqual(['id', 'photo'])
})

test('expects stale data after a change, but not after a registration that a page sends each time it loads', async () => {
  mockReply(1)
  // The registration goes first: after `cancelUser` the result is true anyway and would no longer
  // show whether the registration had an effect.
  await api.love.addLoveUser({})
  expect(mayReplyBeStale(performance.now())).toBe(false)
  await api.user.cancelUser({})
  expect(mayReplyBeStale(performance.now())).toBe(true)
})

test('sends a new idempotency key with each request that changes something', async () => {
  mockReply(1)
  const getSentKey = async (request: Promise<unknown>) => {
    await request
    return new Headers(getLastRequest().init?.headers).get('idempotency-key')
  }
  const fields = { id: 1, file: { file: new Blob(['x']), name: 'photo' } }
  const keys = []
  for (const method of ['post', 'post', 'get', 'FormData']) {
    // @ts-expect-error No method declares the field `file`.
    keys.push(await getSentKey(api._setMethod(method).user.cancelUser(fields)))
  }
  // `filter(Boolean)` drops missing keys and the set merges equal ones. So 4 proves both that each
  // of the four requests had a key and that the two identical POST requests didn't share one.
  expect(new Set(keys.filter(Boolean)).size).toBe(4)
  expect(await getSentKey(api.user.userInfo())).toBeNull()
})

// The rows contain functions because the table is built before the tests run, and `afterEach`
// would reset a mock that was prepared that early.
test.each([
  ['without a network', () => mockFetch.mockRejectedValue(new TypeError('offline'))],
  [
    'if the server sends an HTML page',
    () => mockFetch.mockResolvedValue(new Response('<h1>502</h1>', { status: 502 })),
  ],
])('throws an error %s', async (_, mockFailure) => {
  mockFailure()
  const callback = vi.fn()
  await expect(api.user.userInfo({}, callback)).rejects.toBeInstanceOf(AbortedError)
  expect(callback).not.toHaveBeenCalled()
  expect(await withErrorToast(api.user.userInfo(), { loading: true })).toBe(false)
})

test('repeats a request once after a lost connection or an invalid reply, unless the request changes something', async () => {
  mockReply(1, { data: [1] })
  mockFetch.mockRejectedValueOnce(new TypeError('lost'))
  expect((await api.user.getAddressList({})).data).toEqual([1])
  // This response has the default status 200, so it's the body, which isn't JSON, that makes the
  // reply invalid.
  mockFetch.mockResolvedValueOnce(new Response('502 Bad Gateway'))
  expect((await api.user.getAddressList({})).data).toEqual([1])
  // Two requests with one repetition each make 4 calls. After `mockClear`, the failing read makes
  // 2 calls, and the deletion adds a single one, hence 3.
  expect(mockFetch).toHaveBeenCalledTimes(4)
  mockFetch.mockClear()
  mockFetch.mockRejectedValue(new TypeError('lost'))
  await expect(api.user.getAddressList({})).rejects.toBeInstanceOf(NoResponseError)
  expect(mockFetch).toHaveBeenCalledTimes(2)
  await expect(api.user.del_address({ id: 1 })).rejects.toBeInstanceOf(NoResponseError)
  expect(mockFetch).toHaveBeenCalledTimes(3)
})

test('cancels a request after a minute, even on phones that ignore the abort signal', async () => {
  vi.useFakeTimers()
  // This promise never settles and ignores the signal, so the rejection has to come from the time
  // limit of the request code.
  mockFetch.mockReturnValue(new Promise(() => {}))
  // Attaches the handler before the clock moves; otherwise the rejection would be unhandled when
  // it occurs. Awaiting it here would block, because the fake time advances only in the next line.
  const expectation = expect(api.user.userInfo()).rejects.toBeInstanceOf(AbortedError)
  await vi.advanceTimersByTimeAsync(60_000)
  await expectation
  vi.useRealTimers()
})

test('asks before repeating a request that may have been successful', async () => {
  const question = vi.spyOn(feedback, 'askYesNo')
  storage.set('user_id', 7)
  storage.set('token_mobile', 'first')
  // Returns the error as a value, so that one helper serves both the failed and the successful
  // exchanges.
  const exchange = (id: number) =>
    api.Integral.doChange({ id, type: 2, address_id: '' }).catch((error: unknown) => error)
  mockFetch.mockRejectedValue(new TypeError('connection lost'))
  expect(await exchange(1)).toBeInstanceOf(AbortedError)
  mockReply(1)
  question.mockResolvedValue(false)
  expect(await exchange(1)).toBeInstanceOf(AbortedError)
  expect(mockFetch).toHaveBeenCalledTimes(1)
  expect(await exchange(2)).toMatchObject({ code: 1 })
  // The app still recognizes the user after another login.
  storage.set('token_mobile', 'second')
  question.mockResolvedValue(true)
  expect(await exchange(1)).toMatchObject({ code: 1 })
  // The success just before has settled the matter, so this exchange asks nothing. The two
  // questions are the declined one and the one after the second login.
  expect(await exchange(1)).toMatchObject({ code: 1 })
  expect(question).toHaveBeenCalledTimes(2)
})

test('asks for 20 hours, even if the user enters a different password or SMS code', async () => {
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(true)
  const startTime = Date.now()
  const clock = vi.spyOn(Date, 'now')
  const { Integral, merchant, user } = api
  const exchange = () => Integral.doChange({ id: 8, type: 2, address_id: '' })
  const changePassword = (newPasswd: string) => user.changUserPasswdFromUser({ oldPasswd: '135791', newPasswd })
  const withdraw = (code: string) => merchant.doCash({ name: '周', mobile: '1', money: '5', code })
  let loseConnection: (reason: Error) => void = () => {}
  // All four calls share this promise, so a single `loseConnection` fails them together. The two
  // equal exchanges count as one action, which leaves 3 saved entries.
  mockFetch.mockReturnValue(new Promise((_, reject) => (loseConnection = reject)))
  const calls = [exchange(), exchange(), changePassword('246802'), withdraw('111111')].map((call) =>
    call.catch(() => {}),
  )
  await vi.waitFor(() => expect(mockFetch).toHaveBeenCalledTimes(4))
  // The actions are saved, in case the phone closes the app now.
  expect(storage.get('unsure')).toHaveLength(3)
  loseConnection(new TypeError('connection lost'))
  await Promise.all(calls)
  expect(question).not.toHaveBeenCalled()

  mockReply(1)
  // After 19 hours the entries still count: the password change and the first withdrawal ask,
  // although their values differ. The second withdrawal doesn't, as the first one has succeeded.
  // After 21 hours the exchange has expired and the count stays at 2.
  clock.mockReturnValue(startTime + 19 * 3_600_000)
  await changePassword('864202')
  await withdraw('222222')
  await withdraw('333333')
  expect(question).toHaveBeenCalledTimes(2)
  clock.mockReturnValue(startTime + 21 * 3_600_000)
  await exchange()
  expect(question).toHaveBeenCalledTimes(2)
  clock.mockRestore()
})

test('asks until the action succeeds, names its time and ignores the location of the phone', async () => {
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(true)
  // Without `useFakeTimers`, this replaces only the date, so timers keep running. `useRealTimers`
  // at the end restores it.
  const setTime = (time: string) => void vi.setSystemTime(`2026/3/5 ${time}`)
  const feeding = { siliao: '60', gancao: '100', qingzhu: '', niu_nojiankang: '', descc: '' }
  const feed = (address: string) => api.cattel.touwei({ ...feeding, address })
  setTime('9:10')
  mockFetch.mockRejectedValue(new TypeError('connection lost'))
  await feed('槐花路3号').catch(() => {})
  setTime('11:00')
  mockReply(0)
  await feed('槐花路5号')
  // Code 0 at 11:00 left the outcome open, so this call asks again, still naming 9:10, the time of
  // the first attempt. Code 2 counts as success here, so the call after the title check asks
  // nothing.
  mockReply(2)
  await feed('槐花路3号')
  const title = '今天 9:10 的操作可能已成功'
  expect(question.mock.calls.map((call) => call[0].title)).toEqual([title, title])
  await feed('槐花路3号')
  expect(question).toHaveBeenCalledTimes(2)

  // The phone closes the app before the next page opens, and a restart restores the old page.
  mockReply(1)
  await feed('槐花路3号')
  storage.set('hidden', Date.now())
  // The feeding above succeeded, yet the same one after the restart raises the count from 2 to 3,
  // because the restored page can still hold the values that were already sent.
  restorePersistedState(getPersistedState())
  await feed('槐花路3号')
  expect(question).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})

test('asks before repeating a pending request if the user has left the page and opened it again', async () => {
  // `undefined` is neither yes nor no, and it must prevent the request just like a refusal. If the
  // last exchange were sent, its `await` would never end.
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(undefined)
  const openPage = (id: string) => void (stack.top = { id } as never)
  const exchange = () => api.Integral.doChange({ id: 9, type: 2, address_id: '' }).catch(() => {})
  mockFetch.mockReturnValue(new Promise(() => {}))
  openPage('1')
  void exchange()
  void exchange()
  await vi.waitFor(() => expect(mockFetch).toHaveBeenCalledTimes(2))
  expect(question).not.toHaveBeenCalled()
  openPage('2')
  await exchange()
  expect([question.mock.calls.length, mockFetch.mock.calls.length]).toEqual([1, 2])
  // The hooks don't reset the page stack, so the made-up page has to be removed here.
  stack.top = undefined
})

test('`withErrorToast` returns only successful replies', async () => {
  mockReply(0)
  expect(await withErrorToast(api.user.userInfo())).toBe(false)
  mockReply(1, { data: { id: 7 } })
  expect(await withErrorToast(api.user.userInfo())).toMatchObject({ data: { id: 7 } })
})

test('detects an expired login, but ignores replies to guests and former users', async () => {
  const onLoginExpired = vi.fn()
  const stopListening = $on('loginExpired', onLoginExpired)
  mockReply(401, { msg: 'token已过期' })
  const isExpired = async () => isLoginExpired(await api.user.userInfo())
  // A guest, a user who logs out before the reply, and a login to the talent portal
  expect(await isExpired()).toBe(false)
  storage.set('token_mobile', 'first')
  // Starts with the token `first` and isn't awaited, so the token changes before the reply is
  // handled. Such a reply says nothing about the current login.
  const lateReply = isExpired()
  storage.set('token_mobile', 'second')
  expect(await lateReply).toBe(false)
  // `getAddressList` now sends the token of the talent portal, so its 401 doesn't concern the
  // login to the app. `userInfo` still sends `second`, the current token, and therefore reports
  // the expiry once.
  storage.set('talent_token', 'talent')
  expect(isLoginExpired(await api.user.getAddressList({}))).toBe(false)
  expect(onLoginExpired).not.toHaveBeenCalled()

  expect(await isExpired()).toBe(true)
  expect(onLoginExpired).toHaveBeenCalledOnce()
  stopListening()
})
