import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as feedback from '@/common/feedback'
import { storage } from '@/common/storage'
import { $on } from '@/runtime/events'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { stack } from '@/runtime/stack'
import { api, withErrorToast, common, isLoginExpired, AbortedError } from '.'

const fetched = vi.fn<typeof fetch>()
const answers = (code: number, rest = {}) =>
  fetched.mockImplementation(async () => Response.json({ code, msg: '不行', data: null, ...rest }))
const sent = () => {
  const [url, init] = fetched.mock.lastCall!
  return { path: new URL(String(url)).pathname, method: init?.method ?? 'GET', init, body: init?.body }
}

beforeEach(() => void vi.stubGlobal('fetch', fetched))
afterEach(() => {
  vi.unstubAllGlobals()
  fetched.mockReset()
  localStorage.clear()
})

test('a method posts to its own path with the token, and leaves the params alone', async () => {
  answers(1, { data: [1] })
  storage.set('token_mobile', 'mine')
  const params = { page: 1, now_time: 5 }
  const callback = vi.fn()
  expect((await api.user.get_kill_goodList(params, callback)).data).toEqual([1])
  expect(sent()).toMatchObject({ path: '/api/Good/get_kill_goodList', method: 'POST' })
  expect(JSON.parse(String(sent().body))).toEqual({ page: 1, now_time: 5, token: 'mine' })
  expect(new Headers(sent().init?.headers).get('token')).toBe('mine')
  expect(callback.mock.lastCall![0].data.code).toBe(1)
  expect(params).toEqual({ page: 1, now_time: 5 })
})

test('what is asked for as nobody names no token, neither in the address nor beside it', async () => {
  answers(1, { data: [1] })
  storage.set('token_mobile', 'mine')
  expect((await common.getWithoutToken('/api/UserNew/getNewsList', { uid: 5 })).data).toEqual([1])
  expect(String(fetched.mock.lastCall![0])).toMatch(/getNewsList\?uid=5$/)
  expect(sent().init?.headers).toBeUndefined()
})

test('what the head of the page has asked for is not asked again, unless it got no answer', async () => {
  answers(1, { data: ['asked anew'] })
  const path = '/api/ad/AdList{"type":1,"token":""}'
  const banners = async () => (await api.user.AdList({ type: 1 })).data
  window.prefetched = new Map([[path, Promise.resolve(Response.json({ code: 1, msg: '', data: ['early'] }))]])
  expect(await banners()).toEqual(['early'])
  expect(await banners()).toEqual(['asked anew'])
  window.prefetched = new Map([[path, Promise.reject(new TypeError('lost'))]])
  expect(await banners()).toEqual(['asked anew'])
})

test('the talent portal has a token of its own, but who is signed in is asked with the token of the app', async () => {
  answers(1)
  storage.set('token_mobile', 'mine')
  storage.set('talent_token', 'talent')
  const tokenOf = async (call: Promise<unknown>) => {
    await call
    return [new Headers(sent().init?.headers).get('token'), JSON.parse(String(sent().body)).token]
  }
  expect(await tokenOf(api.user.getAddressList({}))).toEqual(['talent', 'talent'])
  expect(await tokenOf(api.user.userInfo())).toEqual(['mine', 'mine'])
  expect(await tokenOf(api.merchant.getMerchant())).toEqual(['mine', 'mine'])
})

test('the method switch holds for one call', async () => {
  answers(0)
  const callback = vi.fn()
  await api._setMethod('get').user.userInfo({ a: 1 }, callback)
  expect(sent().method).toBe('GET')
  expect(callback).not.toHaveBeenCalled()
  await api.user.userInfo({}, callback)
  expect(sent().method).toBe('POST')
  expect(callback).toHaveBeenCalledOnce()

  fetched.mockClear()
  expect(await api._setMethod('FormData').user.userInfo({ a: 1 })).toBe(false)
  expect(fetched).not.toHaveBeenCalled()
  await api._setMethod('FormData').user.userInfo({ a: 1, file: { file: new Blob(['x']), name: 'photo' } })
  expect([...(sent().body as FormData).keys()]).toEqual(['a', 'photo'])
})

test('what must never happen twice has a key, another one each time the app sends it', async () => {
  answers(1)
  const keyOf = async (call: Promise<unknown>) => {
    await call
    return new Headers(sent().init?.headers).get('idempotency-key')
  }
  const fields = { id: 1, file: { file: new Blob(['x']), name: 'photo' } }
  const keys = []
  for (const method of ['post', 'post', 'get', 'FormData'])
    keys.push(await keyOf(api._setMethod(method).user.cancelUser(fields)))
  expect(new Set(keys.filter(Boolean)).size).toBe(4)
  expect(await keyOf(api.user.userInfo())).toBeNull()
})

test.each([
  ['no network', () => fetched.mockRejectedValue(new TypeError('offline'))],
  ['a page instead of a reply', () => fetched.mockResolvedValue(new Response('<h1>502</h1>', { status: 502 }))],
])('%s frees who waits and invents no reply', async (_, happen) => {
  happen()
  const callback = vi.fn()
  await expect(api.user.userInfo({}, callback)).rejects.toBeInstanceOf(AbortedError)
  expect(callback).not.toHaveBeenCalled()
  expect(await withErrorToast(api.user.userInfo(), { loading: true })).toBe(false)
})

test('a request ends after a minute, also on phones that heed no time-out', async () => {
  vi.useFakeTimers()
  fetched.mockReturnValue(new Promise(() => {}))
  const call = expect(api.user.userInfo()).rejects.toBeInstanceOf(AbortedError)
  await vi.advanceTimersByTimeAsync(60_000)
  await call
  vi.useRealTimers()
})

test('what may be done already is done again only when the user says so', async () => {
  const question = vi.spyOn(feedback, 'askYesNo')
  storage.set('user_id', 7)
  storage.set('token_mobile', 'first')
  const exchange = (id: number) =>
    api.Integral.doChange({ id, type: 2, address_id: '' }).catch((error: unknown) => error)
  fetched.mockRejectedValue(new TypeError('connection lost'))
  expect(await exchange(1)).toBeInstanceOf(AbortedError)
  answers(1)
  question.mockResolvedValue(false)
  expect(await exchange(1)).toBeInstanceOf(AbortedError)
  expect(fetched).toHaveBeenCalledTimes(1)
  expect(await exchange(2)).toMatchObject({ code: 1 })
  // Also by whoever has had to sign in since.
  storage.set('token_mobile', 'second')
  question.mockResolvedValue(true)
  expect(await exchange(1)).toMatchObject({ code: 1 })
  expect(await exchange(1)).toMatchObject({ code: 1 })
  expect(question).toHaveBeenCalledTimes(2)
})

test('so it is for half a day, also with another password or code by SMS', async () => {
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(true)
  const clock = vi.spyOn(Date, 'now')
  const { Integral, merchant, user } = api
  const exchange = () => Integral.doChange({ id: 8, type: 2, address_id: '' })
  const change = (newPasswd: string) => user.changUserPasswdFromUser({ oldPasswd: '135791', newPasswd })
  const draw = (code: string) => merchant.doCash({ name: '周', mobile: '1', money: '5', code })
  let lose: (reason: Error) => void = () => {}
  fetched.mockReturnValue(new Promise((_, reject) => (lose = reject)))
  const calls = [exchange(), exchange(), change('246802'), draw('111111')].map((call) => call.catch(() => {}))
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(4))
  // The phone may close the app now.
  expect(storage.get('unsure')).toHaveLength(3)
  lose(new TypeError('connection lost'))
  await Promise.all(calls)
  expect(question).not.toHaveBeenCalled()

  answers(1)
  const begun = performance.timeOrigin
  clock.mockReturnValue(begun + 11 * 3_600_000)
  await change('864202')
  await draw('222222')
  await draw('333333')
  expect(question).toHaveBeenCalledTimes(2)
  clock.mockReturnValue(begun + 13 * 3_600_000)
  await exchange()
  expect(question).toHaveBeenCalledTimes(2)
  clock.mockRestore()
})

test('the question names the time, knows the deed again wherever the phone says it is, and only success ends it', async () => {
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(true)
  const at = (time: string) => void vi.setSystemTime(`2026/3/5 ${time}`)
  const fed = { siliao: '60', gancao: '100', qingzhu: '', niu_nojiankang: '', descc: '' }
  const feed = (address: string) => api.cattel.touwei({ ...fed, address })
  at('9:10')
  fetched.mockRejectedValue(new TypeError('connection lost'))
  await feed('槐花路3号').catch(() => {})
  at('11:00')
  answers(0)
  await feed('槐花路5号')
  answers(2)
  await feed('槐花路3号')
  const title = '今天 9:10 那次可能已经办好了'
  expect(question.mock.calls.map((call) => call[0].title)).toEqual([title, title])
  await feed('槐花路3号')
  expect(question).toHaveBeenCalledTimes(2)

  // The phone closes the app before the page has gone on, and brings it back.
  answers(1)
  await feed('槐花路3号')
  storage.set('hidden', Date.now())
  restorePersistedState(getPersistedState())
  await feed('槐花路3号')
  expect(question).toHaveBeenCalledTimes(3)
  vi.useRealTimers()
})

test('who opens the page again while a deed waits for its answer is asked before he does it there once more', async () => {
  const question = vi.spyOn(feedback, 'askYesNo').mockClear().mockResolvedValue(undefined)
  const openPage = (id: string) => void (stack.top = { id } as never)
  const exchange = () => api.Integral.doChange({ id: 9, type: 2, address_id: '' }).catch(() => {})
  fetched.mockReturnValue(new Promise(() => {}))
  openPage('1')
  void exchange()
  void exchange()
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(2))
  expect(question).not.toHaveBeenCalled()
  openPage('2')
  await exchange()
  expect([question.mock.calls.length, fetched.mock.calls.length]).toEqual([1, 2])
  stack.top = undefined
})

test('ask gives back only what the server agreed to', async () => {
  answers(0)
  expect(await withErrorToast(api.user.userInfo())).toBe(false)
  answers(1, { data: { id: 7 } })
  expect(await withErrorToast(api.user.userInfo())).toMatchObject({ data: { id: 7 } })
})

test('a login ends when the server refuses the one that is kept, not by a late answer to somebody else', async () => {
  const ends = vi.fn()
  const stop = $on('loginExpired', ends)
  answers(401, { msg: 'token已过期' })
  const refused = async () => isLoginExpired(await api.user.userInfo())
  // A guest; then somebody who leaves before the answer; then the talent portal's login.
  expect(await refused()).toBe(false)
  storage.set('token_mobile', 'first')
  const late = refused()
  storage.set('token_mobile', 'second')
  expect(await late).toBe(false)
  storage.set('talent_token', 'talent')
  expect(isLoginExpired(await api.user.getAddressList({}))).toBe(false)
  expect(ends).not.toHaveBeenCalled()

  expect(await refused()).toBe(true)
  expect(ends).toHaveBeenCalledOnce()
  stop()
})
