/*
 * Checks how the app opens deep links and notification targets, connects to the chat, saves the
 * push id and reloads missing user data. Navigation, the push id and the image host are mocked,
 * and fake timers replace real delays. The store and the listeners added by `startBackgroundTasks`
 * outlive a test, so later tests can see what earlier ones have left behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { restoreLoginAndChat } from '@/actions/user'
import { api, AbortedError } from '@/api'
import { storage } from '@/common/storage'
import { lumaro } from '@/platform/mockPhone'
import { stack, type Page } from '@/runtime/stack'
import { chat, store } from '@/store'
import { startBackgroundTasks, openPendingDeepLink, openNotificationTarget } from './backgroundTasks'

const opened = vi.hoisted(() => vi.fn())
const getPushClientId = vi.hoisted(() => vi.fn<() => string | undefined>())
vi.mock('@/platform/push', async (original) => ({ ...(await original<object>()), getPushClientId }))
const loadImageHost = vi.hoisted(() => vi.fn(async () => {}))
vi.mock('./initialData', () => ({ loadImageHost }))
// Both ways to open a page report to `opened`. The rest of each module stays real, so
// `isSafeNavigationTarget` still decides which targets get through.
vi.mock('@/actions/navigate', async (original) => ({ ...(await original<object>()), $navTo: opened }))
vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), push: opened }))

beforeEach(() => {
  vi.useFakeTimers()
  opened.mockReset()
  localStorage.clear()
})
afterEach(() => {
  stack.top = undefined
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// The value ends at the next equals sign, so `12=3` gives the card id `12`. Without `://` the
// pattern doesn't match, and an unknown key opens nothing.
test.each([
  ['lumaro://chipnub=123', ['pages/buysellcattle/cardindex', { cardId: '123' }]],
  ['lumaro://chipnub=12=3', ['pages/buysellcattle/cardindex', { cardId: '12' }]],
  ['lumaro://wuliuorder=1', ['pages/my/driverorder/driverorderJD']],
  ['lumaro://other=1', undefined],
  ['chipnub=1', undefined],
  ['', undefined],
])('opens the page for the deep link %s only once', async (link, page) => {
  lumaro.launch(link)
  openPendingDeepLink()
  openPendingDeepLink()
  // The async variant is needed because the link is awaited between the delay and the call of
  // `push`. The second call finds the link already consumed.
  await vi.runAllTimersAsync()
  expect(opened.mock.calls).toEqual(page ? [page] : [])
})

test('opens the target of a notification, whether the payload is JSON or just the target', () => {
  stack.top = { path: 'pages/seckill/wall', query: {}, hooks: new Map() } as unknown as Page
  openNotificationTarget('/pages/index/news')
  // A plain target opens at once, while one from JSON waits for `linkDelay`, so this check can
  // come before the timers run.
  expect(opened).toHaveBeenLastCalledWith('/pages/index/news')
  openNotificationTarget('{"page":"/pages/seckill/wall"}')
  openNotificationTarget('{"title":"no page"}')
  vi.runAllTimers()
  expect(opened.mock.calls).toEqual([['/pages/index/news'], ['/pages/seckill/wall']])
})

test('lets a notification open websites and mini programs, but not the login page or a page that confirms a payment', () => {
  const unsafePages = ['/pages/login/login', '/pages/publicPage/successpay']
  const externalTargets = ['mpwx#gh_1#pages/a', 'https://example.com/']
  for (const target of [...unsafePages, ...externalTargets]) {
    openNotificationTarget(target)
    openNotificationTarget(JSON.stringify({ page: target }))
  }
  vi.runAllTimers()
  // Plain targets open during the loop and the JSON ones after the delay, so the two external
  // targets appear twice in the same order.
  expect(opened.mock.calls.flat()).toEqual([...externalTargets, ...externalTargets])
})

test('connects to the chat only if a user is signed in and isn’t using the chat on another phone', () => {
  const openConnect = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
  restoreLoginAndChat()
  store.login = true
  store.userInfo = { id: 1 }
  store.YDlogin = true
  restoreLoginAndChat()
  expect(openConnect).not.toHaveBeenCalled()
  store.YDlogin = false
  restoreLoginAndChat()
  expect(openConnect).toHaveBeenCalledOnce()
})

test('waits for the push id, and keeps reconnecting to the chat', () => {
  const openConnect = vi.spyOn(chat, 'openConnect').mockImplementation(() => {})
  const setCid = vi.spyOn(store, 'setCid').mockImplementation(() => {})
  getPushClientId.mockReturnValueOnce(undefined).mockReturnValueOnce('null').mockReturnValue('phone-1')
  store.login = false
  startBackgroundTasks()
  vi.advanceTimersByTime(2000)
  expect(setCid).not.toHaveBeenCalled()
  store.login = true
  // Brings the clock to 6000 ms, so the chat interval of 3000 ms has fired twice. `runAllTimers`
  // can't be used here, because that interval never ends.
  vi.advanceTimersByTime(4000)
  expect(setCid.mock.calls).toEqual([['phone-1']])
  expect(openConnect).toHaveBeenCalledTimes(2)
})

test('after a failure, loads the user’s data again when the user opens a page or taps', async () => {
  const loadUser = vi.spyOn(api.user, 'userInfo').mockRejectedValue(new AbortedError('down'))
  vi.spyOn(api.merchant, 'getMerchant').mockRejectedValue(new AbortedError('down'))
  const openPage = () => {
    loadUser.mockClear()
    stack.top = { settings: {} } as Page
    return vi.advanceTimersByTimeAsync(0)
  }
  storage.set('token_mobile', 'kept')
  Object.assign(store, { login: true, userInfo: {} })
  startBackgroundTasks()
  await openPage()
  // The first page has no predecessor, so it triggers no reload. The second one does, and
  // `openPage` has cleared the earlier calls, so exactly one remains.
  await openPage()
  expect(loadUser).toHaveBeenCalledOnce()

  loadImageHost.mockClear()
  const countRequestsAfterTaps = async (tapCount: number) => {
    loadUser.mockClear()
    for (let tap = 0; tap < tapCount; tap++) document.body.click()
    // 600 ms outlast the pause of 500 ms after the last tap. Three rounds take 1800 ms, so the
    // chat interval of 3000 ms doesn't fire in between.
    await vi.advanceTimersByTimeAsync(600)
    return loadUser.mock.calls.length
  }
  // The number can be higher than 1, because the background tasks of an earlier test also react to the tap.
  const requestsAfterOneTap = await countRequestsAfterTaps(1)
  expect(requestsAfterOneTap).toBeGreaterThan(0)
  expect(loadImageHost).toHaveBeenCalled()
  expect(await countRequestsAfterTaps(5)).toBe(requestsAfterOneTap)
  store.userInfo = { id: 1 }
  expect(await countRequestsAfterTaps(1)).toBe(0)
  stack.top = undefined
})
