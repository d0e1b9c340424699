/*
 * Checks startup behaviour on a mocked phone, with mocks for navigation and the push id and fake
 * timers for delays and intervals. The tests drive it with a link, a payload, a store change or a
 * tap, and then check the recorded calls. The hooks don't reset the store or the page stack, so
 * values set there can carry over to the next test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { restoreLoginAndChat } from '@/actions/user'
import { api, AbortedError } from '@/api'
import { storage } from '@/common/storage'
import { lumaro } from '@/platform/mockPhone'
import { stack, type Page } from '@/runtime/stack'
import { chat, store } from '@/store'
import { startBackgroundTasks, openDeepLink, openNotificationTarget } from './launch'

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that its factories use have to be created
 * with `vi.hoisted`.
 */
const opened = vi.hoisted(() => vi.fn())
const clientId = vi.hoisted(() => vi.fn<() => string | undefined>())
vi.mock('@/platform/push', async (original) => ({ ...(await original<object>()), getPushClientId: clientId }))
const askPictures = vi.hoisted(() => vi.fn(async () => {}))
vi.mock('./initialData', () => ({ loadImageHost: askPictures }))
vi.mock('@/actions/navigate', async (original) => ({ ...(await original<object>()), $navTo: opened }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: opened }))

beforeEach(() => {
  vi.useFakeTimers()
  // The tests share `opened`, and the exact comparisons would otherwise include calls from the
  // test before.
  opened.mockReset()
  localStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// Each row holds a link and the arguments expected for `push`. `wuliuorder` passes no second
// argument. The last three open nothing: an unknown key, no `://`, and no text.
test.each([
  ['lumaro://chipnub=123', ['pages/buysellcattle/cardindex', { cardId: '123' }]],
  ['lumaro://chipnub=12=3', ['pages/buysellcattle/cardindex', { cardId: '12' }]],
  ['lumaro://wuliuorder=1', ['pages/my/driverorder/driverorderJD']],
  ['lumaro://other=1', undefined],
  ['chipnub=1', undefined],
  ['', undefined],
])('the link %s opens its page once', async (link, page) => {
  lumaro.launch(link)
  openDeepLink()
  openDeepLink()
  await vi.runAllTimersAsync()
  expect(opened.mock.calls).toEqual(page ? [page] : [])
})

test('a tapped push opens its page', () => {
  openNotificationTarget('/pages/index/news')
  expect(opened).toHaveBeenLastCalledWith('/pages/index/news')
  openNotificationTarget('{"page":"/pages/seckill/wall"}')
  openNotificationTarget('{"title":"no page"}')
  // Runs the delay of 1000 ms for the JSON payload. The payload without `page` has set no timer.
  vi.runAllTimers()
  expect(opened.mock.calls).toEqual([['/pages/index/news'], ['/pages/seckill/wall']])
})

test('a push opens what lies outside, but no page that says something was paid', () => {
  const paid = '/pages/publicPage/successpay'
  const outside = ['mpwx#gh_1#pages/a', 'https://example.com/']
  for (const target of [paid, ...outside]) {
    openNotificationTarget(target)
    openNotificationTarget(JSON.stringify({ page: target }))
  }
  vi.runAllTimers()
  expect(opened.mock.calls.flat()).toEqual([...outside, ...outside])
})

test('the chat is opened for who is signed in, and not on two phones', () => {
  const open = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
  restoreLoginAndChat()
  store.login = true
  store.userInfo = { id: 1 }
  store.YDlogin = true
  restoreLoginAndChat()
  // Covers both calls so far: one before the sign-in and one while `YDlogin` is set.
  expect(open).not.toHaveBeenCalled()
  store.YDlogin = false
  restoreLoginAndChat()
  expect(open).toHaveBeenCalledOnce()
})

test('the app asks for its push id until there is one, and looks after the chat for as long as it runs', () => {
  const open = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
  const keep = vi.spyOn(store, 'setCid').mockImplementation(() => {})
  // These answer the polls at 1000, 2000 and 3000 ms. The first two mean that there is no id yet,
  // and the third ends the polling, so `setCid` gets one call.
  clientId.mockReturnValueOnce(undefined).mockReturnValueOnce('null').mockReturnValue('phone-1')
  store.login = false
  startBackgroundTasks()
  vi.advanceTimersByTime(2000)
  expect(keep).not.toHaveBeenCalled()
  store.login = true
  vi.advanceTimersByTime(4000)
  expect(keep.mock.calls).toEqual([['phone-1']])
  expect(open).toHaveBeenCalledTimes(2)
})

test('who opens a page or taps needn’t wait until a server that was down is asked again', async () => {
  const ask = vi.spyOn(api.user, 'userInfo').mockRejectedValue(new AbortedError('down'))
  vi.spyOn(api.merchant, 'getMerchant').mockRejectedValue(new AbortedError('down'))
  const open = () => {
    ask.mockClear()
    // The watchers compare pages by identity, so each call needs a new object. `settings` must
    // exist, because a watcher reads `barColor` from it.
    stack.top = { settings: {} } as Page
    return vi.advanceTimersByTimeAsync(0)
  }
  storage.set('token_mobile', 'kept')
  Object.assign(store, { login: true, userInfo: {} })
  startBackgroundTasks()
  await open()
  await open()
  expect(ask).toHaveBeenCalledOnce()
  askPictures.mockClear()
  const tap = async (times: number) => {
    ask.mockClear()
    for (let tap = 0; tap < times; tap++) document.body.click()
    await vi.advanceTimersByTimeAsync(600)
    return ask.mock.calls.length
  }
  // The app was launched by an earlier test, too.
  const once = await tap(1)
  expect(once).toBeGreaterThan(0)
  expect(askPictures).toHaveBeenCalled()
  // Five clicks at the same moment each restart the wait of 500 ms, so they cause no more requests
  // than one tap.
  expect(await tap(5)).toBe(once)
  store.userInfo = { id: 1 }
  expect(await tap(1)).toBe(0)
  stack.top = undefined
})
