import { expect, test } from 'vitest'
import { takesTaps } from '../scripts/phone.ts'
import { onAndroid } from './android.ts'
import { openPhone, type Phone } from './browser.ts'

type Runtime = Window['runtime']
type Calls = 'push' | 'replace' | 'relaunch' | 'switchTab' | 'back' | 'pushUrl' | 'replaceUrl' | 'relaunchUrl'

const home = 'pages/tabBar/index/index'
const mine = 'pages/tabBar/my/my'
const news = 'pages/index/news'
const login = 'pages/login/login'

async function start(path: Parameters<Phone['open']>[0] = home, query = {}) {
  const phone = await openPhone({ probes: true })
  await phone.open(path, query)
  await phone.settles()
  return phone
}

/** Calls the runtime within the app, as a page would. */
const run = <Name extends Calls>({ page }: Phone, name: Name, ...args: Parameters<Runtime[Name]>) =>
  page.evaluate(([name, args]) => (window.runtime[name] as (...args: unknown[]) => Promise<boolean>)(...args), [
    name,
    args,
  ] as const)

/** What the pages were told since the last time. */
const told = ({ page }: Phone) => page.evaluate(() => window.steps.splice(0))

const scroller = ({ top }: Phone) => top.locator('.scroller')
const scrollTo = (phone: Phone, top: number) => scroller(phone).evaluate((box, top) => box.scrollTo(0, top), top)
const place = (phone: Phone) => scroller(phone).evaluate((box) => box.scrollTop)
const typed = ({ top }: Phone) => top.locator('input')

test('pages are told what happens to them, in order', async () => {
  const phone = await start()
  expect(await told(phone)).toEqual(['load index', 'drawn index', 'show index'])
  await run(phone, 'push', news, { name: 'a', rows: 30 })
  expect(await told(phone)).toEqual(['hide index', 'load a', 'drawn a', 'show a'])
  await run(phone, 'replace', news, { name: 'b', rows: 30 })
  expect(await told(phone)).toEqual(['hide a', 'closed a', 'load b', 'drawn b', 'show b'])
  await run(phone, 'back')
  expect(await told(phone)).toEqual(['hide b', 'closed b', 'show index'])
})

test('a covered page keeps what was typed and where it was scrolled to, also under itself', async () => {
  const phone = await start(news, { name: 'a', rows: 40 })
  await typed(phone).fill('牛肉')
  await scrollTo(phone, 700)
  await run(phone, 'push', news, { name: 'b', rows: 40 })
  await phone.sees('"name": "b"')
  expect([await place(phone), await typed(phone).inputValue()]).toEqual([0, ''])
  await scrollTo(phone, 300)
  await run(phone, 'push', login)
  await run(phone, 'back')
  expect(await place(phone)).toBe(300)
  await run(phone, 'back')
  await phone.sees('"name": "a"')
  expect([await place(phone), await typed(phone).inputValue()]).toEqual([700, '牛肉'])
})

test('tabs are made once; going to one closes what lies above', async () => {
  const phone = await start()
  await phone.tap('我的')
  await phone.isAt(mine)
  await typed(phone).fill('还在')
  await run(phone, 'push', news, { name: 'a' })
  await run(phone, 'push', login)
  await told(phone)
  await run(phone, 'switchTab', home)
  expect(await told(phone)).toEqual(['hide login', 'closed a', 'closed login', 'show index'])
  await phone.tap('我的')
  await phone.isAt(mine)
  expect(await typed(phone).inputValue()).toBe('还在')
  expect(await told(phone)).toEqual(['hide index', 'show my'])
})

test('relaunching leaves one page, and nothing behind the browser’s back button', async () => {
  const phone = await start()
  for (const name of ['a', 'b', 'c']) await run(phone, 'push', news, { name })
  await told(phone)
  await run(phone, 'relaunch', login)
  expect(await told(phone)).toEqual([
    'hide c',
    'closed a',
    'closed b',
    'closed c',
    'load login',
    'drawn login',
    'show login',
  ])
  // The way back from there is the home tab.
  await phone.page.getByLabel('返回').tap()
  await phone.isAt(home)
  expect(await run(phone, 'back')).toBe(false)
})

test('a double tap opens one page', async () => {
  const phone = await start()
  await phone.page.getByText('打开').evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await phone.isAt(news)
  await phone.settles()
  expect((await told(phone)).filter((step) => step === 'load tapped')).toHaveLength(1)
  await run(phone, 'back')
  await phone.isAt(home)
})

test('a burst of taps on the arrow closes one page, also when the first has done so meanwhile', async () => {
  const phone = await start()
  await run(phone, 'pushUrl', `/${news}`)
  await run(phone, 'pushUrl', `/${login}`)
  const arrow = phone.page.getByLabel('返回').filter({ visible: true })
  await phone.tapFast(arrow, { times: 4, pause: 200 })
  await phone.settles()
  await phone.isAt(news)
  await arrow.tap()
  await phone.isAt(home)
})

test('only registered pages open, and tabs only by switching or relaunching', async () => {
  const phone = await start(news)
  await told(phone)
  expect([
    await run(phone, 'pushUrl', '/pages/index/News'),
    await run(phone, 'replaceUrl', '/pages/__proto__'),
    await run(phone, 'relaunchUrl', ''),
    await run(phone, 'pushUrl', `/${home}`),
    await run(phone, 'replaceUrl', `/${mine}`),
    await run(phone, 'switchTab', login as typeof home),
  ]).toEqual([false, false, false, false, false, false])
  expect(await told(phone)).toEqual([])
  await phone.isAt(news)
  expect(await run(phone, 'relaunchUrl', `/${mine}?x=1`)).toBe(true)
  await phone.isAt(mine)
})

test('the browser’s back, forward and reload, and typed addresses', async () => {
  const phone = await start()
  const { page } = phone
  await run(phone, 'push', news, { name: 'a', rows: 20 })
  await run(phone, 'push', login, { name: 'b&c' })
  await page.goBack()
  await phone.isAt(news)
  await page.goForward()
  await phone.sees('b&c')
  await page.reload()
  await phone.sees('b&c')
  expect((await told(phone)).filter((step) => step.startsWith('load'))).toEqual(['load b&c'])
  await run(phone, 'back')
  await phone.sees('第 20 行')

  await phone.open(news, { name: 'typed' })
  await phone.sees('typed')
  await page.evaluate(() => (location.hash = '#/pages/nowhere'))
  await phone.settles()
  await phone.sees('typed')
  expect(page.url()).toContain('typed')
  await page.goBack()
  await phone.sees('第 20 行')
  await page.goBack()
  await phone.isAt(home)
})

test('however many pages are opened, there is a way back to the first', async () => {
  const phone = await start()
  for (let n = 1; n <= 60; n++) await run(phone, 'push', news, { name: n })
  await phone.sees('"60"')
  await run(phone, 'back', 100)
  await phone.isAt(home)
})

test('the end of a page asks for more until the screen is full, then when it comes near', async () => {
  const phone = await start(news, { name: 'a', rows: 2, more: 100 })
  const { page } = phone
  const rows = () => page.getByText(/第 \d+ 行/).count()
  // 17 rows of 60 px are the first to reach 160 px below the screen.
  await expect.poll(rows).toBe(17)
  await run(phone, 'push', login)
  await run(phone, 'back')
  expect(await rows()).toBe(17)
  await told(phone)
  const end = await scroller(phone).evaluate((box) => box.scrollHeight - box.clientHeight)
  await scrollTo(phone, end - 165)
  await phone.settles()
  expect(await told(phone)).toEqual([])
  await scrollTo(phone, end - 155)
  await expect.poll(rows).toBe(22)
  expect(await told(phone)).toEqual(['end a'])
  expect(await page.evaluate(() => window.scrolledTo)).toBe(end - 155)

  await scrollTo(phone, 1e6)
  await phone.settles()
  await page.getByText('收起').evaluate((button) => (button as HTMLElement).click())
  await expect.poll(rows).toBe(16)
})

test('pulling down reloads the pages that say so', async () => {
  const phone = await start('pages/yumishop/yumishop', { rows: 30 })
  const finger = await phone.page.context().newCDPSession(phone.page)
  /** Downwards by 220 px, and sideways by so many. */
  const pull = async (sideways = 0) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y = 0) =>
      finger.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: y ? [{ x: 30 + ((y - 200) / 220) * sideways, y }] : [],
      })
    await touch('touchStart', 200)
    for (let y = 220; y <= 420; y += 20) await touch('touchMove', y)
    await touch('touchEnd')
    await phone.settles()
  }
  await told(phone)
  await pull(300)
  expect(await told(phone)).toEqual([])
  await pull()
  await expect.poll(() => phone.page.evaluate(() => window.steps)).toEqual(['pulled yumishop', 'spun yumishop'])
  await expect.poll(() => phone.page.locator('.pull .van-loading').count()).toBe(0)
  await run(phone, 'push', news, { rows: 30 })
  await told(phone)
  await pull()
  expect(await told(phone)).toEqual([])
})

test('a page whose code can’t be loaded doesn’t open; on the way back it can be tried again', async () => {
  const phone = await start()
  const { page } = phone
  const broken = (broken: boolean) =>
    broken ? page.route('**/*.js', (route) => route.abort()) : page.unroute('**/*.js')
  await broken(true)
  expect(await run(phone, 'push', news)).toBe(false)
  await phone.sees('网络不太好，请稍后再试')
  await phone.isAt(home)
  await broken(false)
  expect(await run(phone, 'push', news)).toBe(true)

  await run(phone, 'push', login)
  await page.reload()
  await phone.isAt(login)
  await broken(true)
  await page.goBack()
  await phone.sees('重试')
  await broken(false)
  await phone.tap('重试')
  await phone.sees('打开')
  await phone.isAt(news)
  // The browser itself reports what it could not load.
  phone.errors.length = 0
})

test('whoever goes back while the app still loads its first page stays there when that comes', async () => {
  const phone = await start()
  const { page } = phone
  await run(phone, 'push', news, { name: 'a' })
  await run(phone, 'push', login)
  let arrive = () => {}
  const held = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/login*.js', async (route) => {
    await held
    await route.continue()
  })
  await page.reload({ waitUntil: 'commit' })
  await phone.sees('加载中')
  await page.goBack()
  await phone.sees('"name": "a"')
  arrive()
  await phone.settles()
  await phone.sees('"name": "a"')
  await run(phone, 'back')
  await phone.isAt(home)
})

test('whoever goes back while a page still loads gets one page further back, and nothing opens there', async () => {
  const phone = await start()
  const { page } = phone
  for (const name of ['a', 'b', 'c']) await run(phone, 'push', news, { name })
  let arrive = () => {}
  const held = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/*.js', async (route) => {
    await held
    await route.continue()
  })
  const opens = (path: typeof login) => page.evaluate((path) => void (window.opened = window.runtime.push(path)), path)
  await opens(login)
  await page.goBack()
  await phone.sees('"name": "b"')
  await opens(login)
  await run(phone, 'back')
  await phone.sees('"name": "a"')
  arrive()
  expect(await page.evaluate(() => window.opened)).toBe(false)
  await phone.settles()
  await phone.sees('"name": "a"')
  await run(phone, 'back')
  await phone.isAt(home)
})

test('while a page takes its time one sees that the tap has counted, and what is tapped later opens alone', async () => {
  const phone = await start()
  const { page } = phone
  let arrive = () => {}
  const held = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/*.js', async (route) => {
    await held
    await route.continue()
  })
  const tapFor = (path: typeof login | typeof news) =>
    page.evaluate((path) => {
      document.body.click()
      window.opened = window.runtime.push(path)
    }, path)
  await tapFor(login)
  await page.getByText('加载中').waitFor()
  await tapFor(news)
  arrive()
  await phone.isAt(news)
  await phone.misses('加载中')
  await run(phone, 'back')
  await phone.isAt(home)
})

test('what an address or the browser brings takes no tap for a second, not even for who goes on tapping, but can be scrolled', async () => {
  const phone = await openPhone({ probes: true })
  const { page } = phone
  // Between two taps there is always a frame.
  await page.addInitScript(() => {
    let since = 0
    window.held = []
    requestAnimationFrame(function look(now) {
      requestAnimationFrame(look)
      const rows = document.querySelector('.page:not(.away) .scroller')
      if (!rows) return
      dispatchEvent(new Event('pointerdown'))
      const isHeld = document.elementsFromPoint(150, 400)[0] === rows
      if (!isHeld && since) window.held.push(now - since)
      since = isHeld ? since || now : 0
    })
  })
  const held = () => page.evaluate(() => window.held.map((time) => time >= 990))
  await phone.open(news, { name: 'a', rows: 40 })
  await expect.poll(held).toEqual([true])
  await phone.open(news, { name: 'b', rows: 40 })
  await expect.poll(held).toEqual([true, true])
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
  await expect.poll(held).toEqual([true, true, true])
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(held).toEqual([true, true, true, true])
  await phone.open(mine)
  await run(phone, 'push', news, { name: 'c', rows: 40 })
  await phone.tap('打开')
  expect(await held()).toHaveLength(4)
})

test('the packed app takes taps as soon as its user comes back to it', async () => {
  const phone = await openPhone({ probes: true })
  const { leave, comeBack } = await onAndroid(phone)
  await phone.open(news)
  await phone.page.waitForFunction(takesTaps)
  await leave()
  await comeBack()
  expect(await phone.page.evaluate(takesTaps)).toBe(true)
})

test('a page that breaks while it is redrawn can be tried again, and stops no other', async () => {
  const phone = await start()
  await run(phone, 'push', news)
  await typed(phone).fill('hit')
  await phone.sees('这一页没有打开')
  await phone.tap('重试')
  await phone.sees('打开')
  await typed(phone).fill('hit')
  await phone.sees('这一页没有打开')
  await phone.tap('返回')
  await phone.isAt(home)
  await run(phone, 'push', login)
  await phone.sees('打开')
  expect(await phone.page.locator('.page').count()).toBe(2)
  expect(phone.errors.splice(0).every((error) => error.includes('broken'))).toBe(true)
})
