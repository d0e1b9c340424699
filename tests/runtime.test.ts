/*
 * Drives the app in a simulated phone browser and checks how its runtime opens, covers, closes and
 * restores pages. Each test opens its own phone, calls navigation functions inside the browser or
 * acts like a user, and then compares what the screen and the probe pages report. The probe pages
 * append to window.lifecycleEvents, which many tests empty between steps, so the place of a
 * takeLifecycleEvents call decides which step an event is counted for. Slow or failing loads are
 * produced by holding or aborting requests for scripts.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { simulateAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

type Runtime = Window['runtime']
type NavigationMethod = keyof Runtime

const homeTab = 'pages/tabBar/index/index'
const profileTab = 'pages/tabBar/my/my'
const newsPage = 'pages/index/news'
const loginPage = 'pages/login/login'

/** Opens a page of the probe build, in which all pages only record their lifecycle events. */
async function openProbePage(path: Parameters<Phone['openPage']>[0] = homeTab, query = {}) {
  const phone = await openPhone({ probes: true })
  await phone.openPage(path, query)
  await phone.waitUntilLoaded()
  return phone
}

/** Calls a navigation function inside the app, like the code of a page would do. */
const navigate = <Name extends NavigationMethod>({ page }: Phone, name: Name, ...args: Parameters<Runtime[Name]>) =>
  page.evaluate(([name, args]) => (window.runtime[name] as (...args: unknown[]) => Promise<boolean>)(...args), [
    name,
    args,
  ] as const)

/** Returns the lifecycle events of all pages since the last call. */
const takeLifecycleEvents = ({ page }: Phone) => page.evaluate(() => window.lifecycleEvents.splice(0))

/**
 * Covered pages stay in the document with their own scroller and input, so the search starts at
 * topPage. Searching the whole document could match several elements, for example two inputs when
 * news page b lies above news page a.
 */
const findScroller = ({ topPage }: Phone) => topPage.locator('.scroller')
const scrollTo = (phone: Phone, scrollTop: number) =>
  findScroller(phone).evaluate((scroller, top) => scroller.scrollTo(0, top), scrollTop)
const getScrollTop = (phone: Phone) => findScroller(phone).evaluate((scroller) => scroller.scrollTop)
const findInput = ({ topPage }: Phone) => topPage.locator('input')

test('reports lifecycle events to pages in the right order', async () => {
  const phone = await openProbePage()
  expect(await takeLifecycleEvents(phone)).toEqual(['load index', 'drawn index', 'show index'])
  await navigate(phone, 'push', newsPage, { name: 'a', rows: 30 })
  expect(await takeLifecycleEvents(phone)).toEqual(['hide index', 'load a', 'drawn a', 'show a'])
  await navigate(phone, 'replace', newsPage, { name: 'b', rows: 30 })
  // A replaced page is hidden and closed before the new one loads. The home tab below it stays
  // silent: it was already hidden by the push and isn't shown in between.
  expect(await takeLifecycleEvents(phone)).toEqual(['hide a', 'closed a', 'load b', 'drawn b', 'show b'])
  await navigate(phone, 'back')
  expect(await takeLifecycleEvents(phone)).toEqual(['hide b', 'closed b', 'show index'])
})

test('keeps the input and the scroll position of covered pages, even below another copy of the same page', async () => {
  const phone = await openProbePage(newsPage, { name: 'a', rows: 40 })
  await findInput(phone).fill('牛肉')
  await scrollTo(phone, 700)
  await navigate(phone, 'push', newsPage, { name: 'b', rows: 40 })
  await phone.expectText('"name": "b"')
  // The second copy starts at the top with a blank input, although it is the same page as the
  // first. From here on the two copies hold different offsets, 300 and 700, so a mix-up would be
  // noticed on the way back.
  expect([await getScrollTop(phone), await findInput(phone).inputValue()]).toEqual([0, ''])
  await scrollTo(phone, 300)
  await navigate(phone, 'push', loginPage)
  await navigate(phone, 'back')
  expect(await getScrollTop(phone)).toBe(300)
  await navigate(phone, 'back')
  await phone.expectText('"name": "a"')
  expect([await getScrollTop(phone), await findInput(phone).inputValue()]).toEqual([700, '牛肉'])
})

test('creates each tab only once, and closes all other pages when switching to a tab', async () => {
  const phone = await openProbePage()
  await phone.tap('我的')
  await phone.expectPage(profileTab)
  await findInput(phone).fill('还在')
  await navigate(phone, 'push', newsPage, { name: 'a' })
  await navigate(phone, 'push', loginPage)
  await takeLifecycleEvents(phone)
  await navigate(phone, 'switchTab', homeTab)
  // Only the top page is hidden, since a was already hidden when login covered it. The pages then
  // close from the bottom up, a before login, and index is shown without a load because that tab
  // still exists. The other tab has no closed event, which is why its text is still there below.
  expect(await takeLifecycleEvents(phone)).toEqual(['hide login', 'closed a', 'closed login', 'show index'])
  await phone.tap('我的')
  await phone.expectPage(profileTab)
  expect(await findInput(phone).inputValue()).toBe('还在')
  expect(await takeLifecycleEvents(phone)).toEqual(['hide index', 'show my'])
})

test('closes all other pages when a page is relaunched, so that the user can only go to the home tab', async () => {
  const phone = await openProbePage()
  for (const name of ['a', 'b', 'c']) await navigate(phone, 'push', newsPage, { name })
  await takeLifecycleEvents(phone)
  await navigate(phone, 'relaunch', loginPage)
  expect(await takeLifecycleEvents(phone)).toEqual([
    'hide c',
    'closed a',
    'closed b',
    'closed c',
    'load login',
    'drawn login',
    'show login',
  ])
  // If there is only one page, its back button opens the home tab.
  await phone.page.getByLabel('返回').tap()
  await phone.expectPage(homeTab)
  expect(await navigate(phone, 'back')).toBe(false)
})

test('opens a page only once after a double tap', async () => {
  const phone = await openProbePage()
  // Both clicks happen within one call in the browser, so the second comes before the first can
  // finish opening a page. Two separate taps from the test would leave time for that in between.
  await phone.page.getByText('打开').evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await phone.expectPage(newsPage)
  await phone.waitUntilLoaded()
  expect((await takeLifecycleEvents(phone)).filter((event) => event === 'load tapped')).toHaveLength(1)
  await navigate(phone, 'back')
  await phone.expectPage(homeTab)
})

test('closes only one page after several quick taps on the back button', async () => {
  const phone = await openProbePage()
  await navigate(phone, 'pushUrl', `/${newsPage}`)
  await navigate(phone, 'pushUrl', `/${loginPage}`)
  // Covered pages keep their back buttons in the document, so only the visible one may match. The
  // locator is resolved again for each use: it first finds the button on login and, after that
  // page has closed, the one on news.
  const backButton = phone.page.getByLabel('返回').filter({ visible: true })
  await phone.tapRepeatedly(backButton, { times: 4, pause: 200 })
  await phone.waitUntilLoaded()
  await phone.expectPage(newsPage)
  await backButton.tap()
  await phone.expectPage(homeTab)
})

test('opens only registered pages, and opens tabs only by switching or relaunching', async () => {
  const phone = await openProbePage(newsPage)
  await takeLifecycleEvents(phone)
  // The calls run one after another, since each is awaited before the next array element is
  // evaluated. Among them are a path with a wrong capital, a name that plain objects inherit, tabs
  // given to push and replace, and a page that isn't a tab given to switchTab. The cast is needed
  // because the type of switchTab already rules out that last case.
  expect([
    await navigate(phone, 'pushUrl', '/pages/index/News'),
    await navigate(phone, 'replaceUrl', '/pages/__proto__'),
    await navigate(phone, 'relaunchUrl', ''),
    await navigate(phone, 'pushUrl', `/${homeTab}`),
    await navigate(phone, 'replaceUrl', `/${profileTab}`),
    await navigate(phone, 'switchTab', loginPage as typeof homeTab),
  ]).toEqual([false, false, false, false, false, false])
  expect(await takeLifecycleEvents(phone)).toEqual([])
  await phone.expectPage(newsPage)
  expect(await navigate(phone, 'relaunchUrl', `/${profileTab}?x=1`)).toBe(true)
  await phone.expectPage(profileTab)
})

test('supports typed URLs, and the back, forward and reload buttons of a browser', async () => {
  const phone = await openProbePage()
  const { page } = phone
  await navigate(phone, 'push', newsPage, { name: 'a', rows: 20 })
  await navigate(phone, 'push', loginPage, { name: 'b&c' })
  await page.goBack()
  await phone.expectPage(newsPage)
  await page.goForward()
  await phone.expectText('b&c')
  await page.reload()
  await phone.expectText('b&c')
  // After the reload only the visible page is loaded, although a still lies below it. Page a is
  // built again when the user returns to it, and its 20 rows show that its query was kept.
  expect((await takeLifecycleEvents(phone)).filter((event) => event.startsWith('load'))).toEqual(['load b&c'])
  await navigate(phone, 'back')
  await phone.expectText('第 20 行')

  await phone.openPage(newsPage, { name: 'typed' })
  await phone.expectText('typed')
  // Assigning the hash adds an entry to the browser's history. The unknown path has to be undone
  // along with that entry: the single goBack below already reaches the page with 20 rows, not the
  // typed one once more.
  await page.evaluate(() => (location.hash = '#/pages/nowhere'))
  await phone.waitUntilLoaded()
  await phone.expectText('typed')
  expect(page.url()).toContain('typed')
  await page.goBack()
  await phone.expectText('第 20 行')
  await page.goBack()
  await phone.expectPage(homeTab)
})

test('returns to the first page after the user has opened 60 others', async () => {
  const phone = await openProbePage()
  for (let pageNumber = 1; pageNumber <= 60; pageNumber++) {
    await navigate(phone, 'push', newsPage, { name: pageNumber })
  }
  await phone.expectText('"60"')
  // Sixty pages lie above the home tab, so 100 asks for more than there are and has to stop at the
  // first page. Sixty also exceeds the 50 entries that Chromium keeps in a tab's history, so the
  // browser alone couldn't lead all the way back.
  await navigate(phone, 'back', 100)
  await phone.expectPage(homeTab)
})

test('loads more rows until the screen is full, and later whenever the end comes near', async () => {
  const phone = await openProbePage(newsPage, { name: 'a', rows: 2, more: 100 })
  const { page } = phone
  const countRows = () => page.getByText(/第 \d+ 行/).count()
  // The page starts with 2 rows and loads 5 at a time. Each row is 60 px high, so 17 rows are enough to end more than
  // 160 px below the screen.
  await expect.poll(countRows).toBe(17)
  await navigate(phone, 'push', loginPage)
  await navigate(phone, 'back')
  expect(await countRows()).toBe(17)
  await takeLifecycleEvents(phone)
  const maxScrollTop = await findScroller(phone).evaluate((scroller) => scroller.scrollHeight - scroller.clientHeight)
  // At 165 px from the end the page is still outside the limit of 160 px, so nothing may load. At
  // 155 px it is inside, and one batch of 5 turns 17 rows into 22.
  await scrollTo(phone, maxScrollTop - 165)
  await phone.waitUntilLoaded()
  expect(await takeLifecycleEvents(phone)).toEqual([])
  await scrollTo(phone, maxScrollTop - 155)
  await expect.poll(countRows).toBe(22)
  expect(await takeLifecycleEvents(phone)).toEqual(['end a'])
  expect(await page.evaluate(() => window.lastScrollTop)).toBe(maxScrollTop - 155)

  await scrollTo(phone, 1e6)
  await phone.waitUntilLoaded()
  await page.getByText('收起').evaluate((button) => (button as HTMLElement).click())
  await expect.poll(countRows).toBe(16)
})

test('refreshes a page when the user pulls it down, if the page supports this', async () => {
  const phone = await openProbePage('pages/yumishop/yumishop', { rows: 30 })
  const devtools = await phone.page.context().newCDPSession(phone.page)
  /** Moves a finger down the screen, and sideways by the given distance in pixels. */
  const pullDown = async (sidewaysDistance = 0) => {
    const [startX, startY, endY] = [30, 200, 420]
    const touch = (type: 'touchStart' | 'touchMove', y: number) => {
      const progress = (y - startY) / (endY - startY)
      const x = startX + progress * sidewaysDistance
      return devtools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] })
    }
    await touch('touchStart', startY)
    for (let y = startY + 20; y <= endY; y += 20) await touch('touchMove', y)
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await phone.waitUntilLoaded()
  }
  await takeLifecycleEvents(phone)
  // A swipe that goes mostly sideways doesn't refresh the page.
  await pullDown(300)
  expect(await takeLifecycleEvents(phone)).toEqual([])
  await pullDown()
  // Polling may read the list several times, so it must not empty it as takeLifecycleEvents does.
  // Otherwise an attempt that sees only the first of the two events would lose it.
  await expect
    .poll(() => phone.page.evaluate(() => window.lifecycleEvents))
    .toEqual(['pulled yumishop', 'spun yumishop'])
  await expect.poll(() => phone.page.locator('.pull .van-loading').count()).toBe(0)
  await navigate(phone, 'push', newsPage, { rows: 30 })
  await takeLifecycleEvents(phone)
  await pullDown()
  expect(await takeLifecycleEvents(phone)).toEqual([])
})

test('doesn’t open a page whose code fails to load, and offers a retry if this happens on the way back', async () => {
  const phone = await openProbePage()
  const { page } = phone
  const blockCode = () => page.route('**/*.js', (route) => route.abort())
  const unblockCode = () => page.unroute('**/*.js')
  await blockCode()
  expect(await navigate(phone, 'push', newsPage)).toBe(false)
  await phone.expectText('网络不太好，请稍后再试')
  await phone.expectPage(homeTab)
  await unblockCode()
  expect(await navigate(phone, 'push', newsPage)).toBe(true)

  await navigate(phone, 'push', loginPage)
  await page.reload()
  await phone.expectPage(loginPage)
  // The reload has dropped the code of the news page from memory, so going back has to fetch it
  // again. Blocking starts only now because login needed its own code during the reload.
  await blockCode()
  await page.goBack()
  await phone.expectText('重试')
  await unblockCode()
  await phone.tap('重试')
  await phone.expectText('打开')
  await phone.expectPage(newsPage)
  // The browser logs an error for each file that it couldn't load.
  phone.errors.length = 0
})

test('stays on the previous page if the user goes back while a reloaded page is still loading', async () => {
  const phone = await openProbePage()
  const { page } = phone
  await navigate(phone, 'push', newsPage, { name: 'a' })
  await navigate(phone, 'push', loginPage)
  const loadCode = await phone.holdRequests('**/login*.js')
  // By default, reload waits for the load event, which the held script might delay. Returning as
  // soon as the new document is committed lets the test act while login is still loading.
  await page.reload({ waitUntil: 'commit' })
  await phone.expectText('加载中')
  await page.goBack()
  await phone.expectText('"name": "a"')
  loadCode()
  await phone.waitUntilLoaded()
  await phone.expectText('"name": "a"')
  await navigate(phone, 'back')
  await phone.expectPage(homeTab)
})

test('closes one page per swipe although iPhones skip pages, even while a page is loading', async () => {
  const phone = await openPhone({ probes: true })
  const { page } = phone
  // Init scripts run only in documents created afterwards, so this comes before openPage, which is
  // also why openProbePage isn't used here. The script runs again on the reload below, so the app
  // sees the same vendor there.
  await page.addInitScript(() => Object.defineProperty(navigator, 'vendor', { value: 'Apple Computer, Inc.' }))
  await phone.openPage(homeTab)
  for (const name of ['a', 'b']) await navigate(phone, 'push', newsPage, { name })
  await navigate(phone, 'push', loginPage)
  await navigate(phone, 'push', newsPage, { name: 'c' })
  await page.reload()
  await phone.expectText('"name": "c"')

  const loadCode = await phone.holdRequests('**/login*.js')
  /** Goes back by several entries in the browser's history, and waits until only one more page is closed. */
  const swipeBack = async (entryCount: number, expectedPageCount: number) => {
    await page.evaluate((count) => history.go(-count), entryCount)
    await expect.poll(() => page.evaluate(() => history.state.stack.length)).toBe(expectedPageCount)
  }
  // Five pages are open: index, a, b, login and c. Going back by 2, 1 and 2 entries takes five
  // steps in the browser but closes one page each time, so the stack shrinks to 4, 3 and 2, and a
  // ends up on top. The code of login is held, so the second swipe happens while that page is
  // still loading.
  await swipeBack(2, 4)
  await page.getByText('加载中').waitFor()
  await swipeBack(1, 3)
  await swipeBack(2, 2)
  loadCode()
  await phone.expectText('"name": "a"')
})

test('goes back by one page while a new page is loading, and doesn’t open the new page later', async () => {
  const phone = await openProbePage()
  const { page } = phone
  for (const name of ['a', 'b', 'c']) await navigate(phone, 'push', newsPage, { name })
  const loadCode = await phone.holdRequests('**/*.js')
  // The void operator keeps evaluate from waiting for the promise of push, which may not settle
  // while the script is held. The promise is kept on window so that its result can be read later.
  const startOpening = (path: typeof loginPage) =>
    page.evaluate((path) => void (window.pushResult = window.runtime.push(path)), path)
  await startOpening(loginPage)
  await page.goBack()
  await phone.expectText('"name": "b"')
  await startOpening(loginPage)
  await navigate(phone, 'back')
  await phone.expectText('"name": "a"')
  loadCode()
  expect(await page.evaluate(() => window.pushResult)).toBe(false)
  await phone.waitUntilLoaded()
  await phone.expectText('"name": "a"')
  await navigate(phone, 'back')
  await phone.expectPage(homeTab)
})

test('shows a loading indicator for a slow page, and only opens the page that the user has tapped last', async () => {
  const phone = await openProbePage()
  const { page } = phone
  const loadCode = await phone.holdRequests('**/*.js')
  const tapAndOpen = (path: typeof loginPage | typeof newsPage) =>
    page.evaluate((path) => {
      document.body.click()
      window.pushResult = window.runtime.push(path)
    }, path)
  await tapAndOpen(loginPage)
  await page.getByText('加载中').waitFor()
  await tapAndOpen(newsPage)
  loadCode()
  await phone.expectPage(newsPage)
  await phone.expectNoText('加载中')
  await navigate(phone, 'back')
  await phone.expectPage(homeTab)
})

test('ignores taps for a second, but allows scrolling, after the user has come from a link or another browser tab', async () => {
  const phone = await openPhone({ probes: true })
  const { page } = phone
  // Measure how long the page ignores taps.
  await page.addInitScript(() => {
    let blockedSince = 0
    window.tapBlockDurations = []
    requestAnimationFrame(function tapAndMeasure(now) {
      requestAnimationFrame(tapAndMeasure)
      const scroller = document.querySelector('.page:not(.away) .scroller')
      if (!scroller) return
      // While the page ignores taps, a touch only reaches the scrollable area itself, and not the rows inside it.
      const isBlocked = document.elementsFromPoint(150, 400)[0] === scroller
      if (!isBlocked && blockedSince) window.tapBlockDurations.push(now - blockedSince)
      // Zero means that taps get through. While they are blocked, the time of the first blocked
      // frame is kept: a block from 500 to 1510 ms, for example, adds 1010 to the list. That
      // passes the comparison with 990 below, which leaves some room because frames measure time
      // only coarsely.
      blockedSince = isBlocked ? blockedSince || now : 0
    })
  })
  /** Returns whether each period without taps so far has lasted a second, with one value for each period. */
  const getTapBlocks = () => page.evaluate(() => window.tapBlockDurations.map((duration) => duration >= 990))
  await phone.openPage(newsPage, { name: 'a', rows: 40 })
  await expect.poll(getTapBlocks).toEqual([true])
  await phone.openPage(newsPage, { name: 'b', rows: 40 })
  await expect.poll(getTapBlocks).toEqual([true, true])
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
  await expect.poll(getTapBlocks).toEqual([true, true, true])
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(getTapBlocks).toEqual([true, true, true, true])
  // Tabs don't need this protection, and pages that the app opens by itself only need it for a moment.
  await phone.openPage(profileTab)
  await navigate(phone, 'push', newsPage, { name: 'c', rows: 40 })
  await expect.poll(getTapBlocks).toEqual([true, true, true, true, false])
})

test('accepts taps as soon as the user returns to the phone app from another app', async () => {
  const phone = await openPhone({ probes: true })
  const { switchToOtherApp, switchBack } = await simulateAndroid(phone)
  await phone.openPage(newsPage)
  await phone.page.waitForFunction(acceptsTaps)
  await switchToOtherApp()
  await switchBack()
  // This asks once instead of polling, so taps must already work when switchBack has finished. The
  // wait before the switch makes sure that the block from opening the page is over.
  expect(await phone.page.evaluate(acceptsTaps)).toBe(true)
})

test('offers a retry if an error occurs while a page updates, and keeps other pages working', async () => {
  const phone = await openProbePage()
  await navigate(phone, 'push', newsPage)
  await findInput(phone).fill('hit')
  await phone.expectText('页面加载失败')
  await phone.tap('重试')
  await phone.expectText('打开')
  await findInput(phone).fill('hit')
  await phone.expectText('页面加载失败')
  await phone.tap('返回')
  await phone.expectPage(homeTab)
  await navigate(phone, 'push', loginPage)
  await phone.expectText('打开')
  // Only the home tab and login remain, so the page that failed was removed like any other.
  expect(await phone.page.locator('.page').count()).toBe(2)
  const loggedErrors = phone.errors.splice(0)
  expect(loggedErrors.every((error) => error.includes('broken'))).toBe(true)
})
