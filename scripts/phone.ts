import type { Browser, CDPSession, Locator, Page } from 'playwright-core'
import type { PagePath } from '../src/runtime/pages.ts'
import type { Stored } from '../src/common/storage.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'

/** The first start on a cold, busy machine takes its time. */
const limit = 20_000
/** The app is loaded when all its pictures are, and a dozen phones may start at once. */
const startLimit = 60_000
/** How long something that shows may refuse a tap before one looks anew. */
const patience = 2_000

/** A phone on which nothing has been done yet but signing in, with a token of the app's server. */
export async function newPhone(browser: Browser, app: string, token?: string) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    // Its time zone is the machine's, in which the local server writes its times.
    locale: 'zh-CN',
  })
  if (token) {
    const localStorage = [{ name: 'token_mobile', value: JSON.stringify(token) }]
    await context.setStorageState({ cookies: [], origins: [{ origin: new URL(app).origin, localStorage }] })
  }
  context.setDefaultTimeout(limit)
  // The compiler marks functions by this name, also those that are sent into the page.
  await context.addInitScript('globalThis.__name = (one) => one')
  await context.addInitScript(prepare)
  const page = await context.newPage()
  page.setDefaultNavigationTimeout(startLimit)
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: edges })
  return new Phone(page, app, devtools)
}

/** The app ignores taps for a moment after a page has come up or something has opened over it. */
export const takesTaps = () => !document.querySelector('#frame:is(.brought, [style*="pointer-events: none"])')

/** Heights of the clock with its notch, and of the home bar. */
export const edges = { top: 47, bottom: 34 }

/** Lets more taps follow the next one, each so many milliseconds after the last. They meet whatever lies there by then. */
function follow([x, y, count, pause]: readonly [number, number, number, number]) {
  const tap = (left: number, done: () => void) => {
    if (!left) return done()
    setTimeout(() => {
      const hit = document.elementFromPoint(x, y) ?? document.body
      hit.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      if (hit instanceof HTMLElement) hit.click()
      else hit.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
      tap(left - 1, done)
    }, pause)
  }
  globalThis.followed = new Promise((done) => {
    addEventListener('click', () => tap(count, done), { capture: true, once: true })
  })
}

/** Lets answers wait or get lost between the network and the app, on one phone alone, and records the taps. */
export function prepare() {
  globalThis.taps = 0
  globalThis.tapTargets = []
  function recordTap({ target }: Event) {
    globalThis.taps++
    const element = target instanceof HTMLElement ? target : document.body
    globalThis.tapTargets.push(`<${element.localName}> ${element.innerText.trim().slice(0, 20)}`)
  }
  addEventListener('click', recordTap, true)
  const { fetch } = globalThis
  globalThis.fetch = async (...request) => {
    const answer = await fetch(...request)
    await globalThis.answers
    return answer
  }
}

declare global {
  /** What answers wait for; when it fails, they are lost. */
  var answers: Promise<void> | undefined
  var release: (() => void) | undefined
  var keptKeys: string[] | undefined
  var taps: number
  /** Which elements the taps have hit. If a test fails, they show whether the page moved under a tap. */
  var tapTargets: string[]
  /** Ends with the last of several quick taps. */
  var followed: Promise<void> | undefined
}

/** The app on a phone: what a person does with it and sees of it. */
export class Phone {
  /** What the app logged as an error. */
  readonly errors: string[] = []
  /** What the server refused, and why. */
  readonly refused: string[] = []
  /** How many answers are under way. */
  waiting = 0
  /** For how long it waits until something can be tapped. */
  limit = limit

  constructor(
    readonly page: Page,
    readonly app: string,
    /** The one session with the browser's tools: a second one would take back what the first has set. */
    readonly devtools: CDPSession,
  ) {
    page.on('pageerror', (error) => this.errors.push(error.stack ?? String(error)))
    page.on('console', (message) => {
      if (message.type() === 'error') this.errors.push(`${message.text()} ${message.location().url}`)
    })
    page.on('request', () => this.waiting++)
    page.on('response', (response) => {
      const why = response.headers().refused
      if (why) this.refused.push(`${new URL(response.url()).pathname}: ${decodeURIComponent(why)}`)
    })
    page.on('requestfinished', () => this.waiting--)
    page.on('requestfailed', () => this.waiting--)
  }

  /** Types the address of a page; the first time that starts the app. */
  async open(path: PagePath, query?: QueryValues) {
    await this.page.goto(`${this.app}#${pageUrl(path, query)}`)
    // The login may lie over it already.
    const opened = this.screen.locator(`[data-page="${path}"]`).first()
    await this.until(this.shows(opened, 'attached'), `${path} doesn't open`)
  }

  /** Starts the app, unless it runs. */
  async start() {
    if (this.page.url() !== 'about:blank') return
    await this.page.goto(this.app)
    await this.settles()
  }

  /** As on a narrow phone whose owner has set letters to twice their size: those grow, and nothing else does. */
  async enlargeLetters() {
    await this.page.setViewportSize({ width: 360, height: 740 })
    await this.page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 200% !important }' })
  }

  /** Puts into the phone's storage what an earlier page would have left there; it goes with the next call. */
  keep(values: Partial<Stored> = {}) {
    return this.page.evaluate((kept) => {
      for (const key of globalThis.keptKeys ?? []) localStorage.removeItem(key)
      for (const [key, value] of Object.entries(kept)) localStorage.setItem(key, JSON.stringify(value))
      globalThis.keptKeys = Object.keys(kept)
    }, values)
  }

  /**
   * Opens a page alone and waits for all it shows. Far faster than starting the app anew. With the `id` that it had in the
   * history it is the same page that comes up again.
   */
  async relaunch(path: PagePath, query?: QueryValues, id?: string) {
    await this.start()
    const opened = await this.page.evaluate(
      ({ id, url }) => {
        const top = () => document.querySelector('[data-page]:not(.away)')
        const [before, start] = [top(), Date.now()]
        // As if the browser went back to a time when this page was the only one.
        history.replaceState({ stack: [[id ?? crypto.randomUUID(), url]] }, '', `#${url}`)
        dispatchEvent(new PopStateEvent('popstate'))
        return new Promise<boolean>((done) => {
          const look = () => {
            if (top() !== before || Date.now() > start + 20_000) done(top() !== before)
            else requestAnimationFrame(look)
          }
          look()
        })
      },
      { id, url: pageUrl(path, query) },
    )
    if (!opened) throw new Error("doesn't open")
    await this.settles()
  }

  /** Pages are drawn much faster without them. */
  async skipPictures() {
    await this.devtools.send('Network.enable')
    await this.devtools.send('Network.setBlockedURLs', { urls: ['*/img/*', '*/emoji/*', '*/h5/*'] })
  }

  /** From now on answers wait on their way to the app, until `release`. */
  hold() {
    return this.page.evaluate(() => {
      globalThis.answers = new Promise((arrive) => (globalThis.release = arrive))
    })
  }

  /** From now on answers get lost, until `release`. */
  lose() {
    return this.page.evaluate(() => {
      globalThis.answers = Promise.reject(new TypeError('lost'))
      globalThis.answers.catch(() => {})
    })
  }

  async release() {
    await this.page.evaluate(() => {
      globalThis.answers = undefined
      globalThis.release?.()
    })
    await this.settles()
  }

  /** What it shows goes on moving until then, and takes its share of the machine. */
  close() {
    return this.page.context().close()
  }

  isSignedIn() {
    return this.page.evaluate(() => Boolean(localStorage.token_mobile))
  }

  /** What is on the screen. Nothing is, while another page is on its way to it. */
  private get screen() {
    return this.page.locator('body:not(:has(#frame[aria-busy=true]))')
  }

  /** The page on top: what lies over or under it isn't in there. */
  get top() {
    return this.page.locator('.page:not(.away)')
  }

  /** What shows this text, or is named by it. */
  the(text: string | RegExp) {
    const { screen } = this
    return screen
      .getByText(text)
      .or(screen.getByLabel(text))
      .or(screen.getByPlaceholder(text))
      .filter({ visible: true })
  }

  tap(text: string | RegExp) {
    const { screen } = this
    // Rather the button than the title of the same name, and rather "删除" than "删除全部".
    const exact = { name: text, exact: true }
    const ways = [screen.getByRole('button', exact), screen.getByText(text, exact), this.the(text)]
    return this.reach(ways, `"${text}" can't be tapped`, (one) => this.tapOnce(one))
  }

  /** On a busy machine a tap may still be on its way when one has given it up, and a second one would hit what comes next. */
  async tapOnce(one: Locator) {
    const before = await this.page.evaluate(() => globalThis.taps)
    const arrives = () =>
      this.page.waitForFunction((count) => globalThis.taps > count, before, { timeout: patience, polling: 100 })
    await one.tap({ timeout: patience }).catch((error) =>
      arrives().catch(() => {
        throw error
      }),
    )
  }

  /** Where it lies, once it has come to rest. */
  private async middleOf(what: string | RegExp | Locator) {
    const target = typeof what === 'string' || what instanceof RegExp ? this.the(what).last() : what
    await target.tap({ trial: true })
    await this.page.waitForFunction(takesTaps)
    const { x, y, width, height } = (await target.boundingBox())!
    return [x + width / 2, y + height / 2] as const
  }

  /**
   * Taps several times as fast as a finger can, whatever lies there by then. The page itself does all but the first: a busy
   * machine would hand them on so late that each is a tap of its own.
   */
  async tapFast(what: string | RegExp | Locator, { times = 2, pause = 100 } = {}) {
    const at = await this.middleOf(what)
    await this.page.evaluate(follow, [...at, times - 1, pause] as const)
    await this.page.touchscreen.tap(...at)
    await this.page.evaluate(() => globalThis.followed)
  }

  /** Taps right after something has happened to the app, so that it learns of that by this tap. */
  async tapAfter(happens: () => void, text: string | RegExp) {
    const at = await this.middleOf(text)
    happens()
    await this.page.touchscreen.tap(...at)
  }

  /** Signs in on the login page, which has come up by itself. */
  async signIn(mobile: string) {
    await this.isAt('pages/login/login')
    await this.type('请输入手机号码', mobile)
    await this.type('请输入密码', 'qinghe123')
    await this.tap('我已同意并阅读')
    await this.tap('登录')
  }

  /** Chooses the balance among the ways to pay, and types the payment password. */
  async payFromBalance() {
    await this.tap(/^余额/)
    const keys = this.page.locator('.keys').last()
    for (const key of '123456') await keys.getByText(key, { exact: true }).tap()
  }

  /** Fills in the field with this label or placeholder. */
  type(field: string | RegExp, text: string) {
    const { screen } = this
    const fields = screen.getByLabel(field).or(screen.getByPlaceholder(field))
    return this.reach([fields], `"${field}" can't be filled in`, (one) => one.fill(text, { timeout: patience }))
  }

  /** Does something with the first of these that shows. It may just be going away: then it looks anew. */
  private reach(ways: Locator[], complaint: string, deed: (one: Locator) => Promise<void>) {
    const shown = ways.map((way) => way.filter({ visible: true }).first())
    const end = Date.now() + this.limit
    const attempt = async (): Promise<void> => {
      await this.shows(shown.at(-1)!, 'visible', end)
      // Nothing takes a tap right after a page has come up, and who tries meanwhile looks again half a second later.
      await this.page.waitForFunction(takesTaps)
      for (const one of shown) {
        if (!(await one.count())) continue
        return deed(one).catch((error) => {
          if (Date.now() > end) throw error
          return attempt()
        })
      }
      return attempt()
    }
    return this.until(attempt(), complaint)
  }

  sees(text: string | RegExp) {
    return this.until(this.shows(this.the(text).first()), `"${text}" doesn't show`)
  }

  /** The text is gone, or goes soon. */
  async misses(text: string | RegExp) {
    await this.screen.waitFor()
    return this.until(this.shows(this.the(text).first(), 'hidden'), `"${text}" still shows`)
  }

  /** The page on top is this one, or soon is. */
  isAt(path: PagePath) {
    return this.until(this.shows(this.screen.locator(`[data-page="${path}"]:not(.away)`)), `${path} isn't on top`)
  }

  /** Waits until all that was asked for has arrived and been drawn. */
  async settles() {
    for (let quiet = 0; quiet < 2; quiet = this.waiting ? 0 : quiet + 1) {
      await this.page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
    }
  }

  /** Waits until something stands in place of the grey bones: a poster is drawn when all answers are there. */
  async isDrawn() {
    const noBones = () =>
      ![...document.querySelectorAll('[data-page]:not(.away) :is(.lm-bone, [aria-label=加载中])')].some((one) =>
        one.checkVisibility(),
      )
    await this.page.waitForFunction(noBones, undefined, { timeout: limit }).catch(() => {})
  }

  /** Who waits long looks ever more rarely, at last twice a second. So it waits anew after a short while. */
  private async shows(one: Locator, state: 'visible' | 'hidden' | 'attached' = 'visible', end = Date.now() + limit) {
    for (;;) {
      try {
        return await one.waitFor({ state, timeout: patience })
      } catch (error) {
        if (Date.now() > end) throw error
      }
    }
  }

  private async until(wish: Promise<void>, complaint: string) {
    try {
      await wish
    } catch {
      const screen = await this.page.locator('body').innerText()
      const lastTaps = await this.page.evaluate(() => globalThis.tapTargets?.slice(-5).join(', '))
      const details = [screen, `Last taps: ${lastTaps}`, ...this.errors]
      throw new Error([`${complaint}. The screen says:`, ...details].join('\n'))
    }
  }
}
