import { setTimeout as sleep } from 'node:timers/promises'
import type { Browser, CDPSession, Locator, Page } from 'playwright-core'
import type { Stored } from '../src/common/storage.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { pageUrl, type QueryValues } from '../src/runtime/pageUrl.ts'
import { shiftClock } from './shiftClock.ts'

/** The default timeout in milliseconds. On a busy machine, the app's first start can take this long. */
const defaultTimeout = 20_000
/** The timeout for loading the app with all its pictures. Loading takes a long time if a dozen phones start at once. */
const startTimeout = 60_000
/** The timeout of a single attempt to find, tap or fill in an element. `Phone` tries several times. */
const attemptTimeout = 2_000

/** Heights in pixels of the status bar at the top and the home indicator at the bottom. */
export const safeAreaInsets = { top: 47, bottom: 34 }

/**
 * Opens a browser window that behaves like a new phone. To sign a user in from the start, pass the user's login token.
 */
export async function createPhone(browser: Browser, appUrl: string, token?: string) {
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    // Don't set a time zone. The phone has to use the time zone of this machine, because the local server does.
    locale: 'zh-CN',
  })
  if (token) {
    const localStorage = [{ name: 'token_mobile', value: JSON.stringify(token) }]
    await context.setStorageState({ cookies: [], origins: [{ origin: new URL(appUrl).origin, localStorage }] })
  }
  context.setDefaultTimeout(defaultTimeout)
  // The TypeScript compiler adds calls of `__name` to the code. Functions that run in the page contain such calls, too,
  // so define `__name` there.
  await context.addInitScript('globalThis.__name = (value) => value')
  await context.addInitScript(installTestHooks)
  // The phone has to show the same time as the local server, which runs in this process.
  if (globalThis.clockOffset) await context.addInitScript(shiftClock, globalThis.clockOffset)
  const page = await context.newPage()
  page.setDefaultNavigationTimeout(startTimeout)
  makeLocatorsWaitBeforeTap(page)
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: safeAreaInsets })
  return new Phone(page, appUrl, devtools)
}

/**
 * Returns whether the app reacts to taps. It ignores them for a moment after a page or an overlay has opened. This
 * function runs in the page.
 */
export const acceptsTaps = () => !document.querySelector('.taps-blocked')

/** Returns the coordinates of an element's centre. This function runs in the page. */
function getCentre(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect()
  return { x: left + width / 2, y: top + height / 2 }
}

/** The last tap on each page. */
const lastTaps = new WeakMap<Page, { x: number; y: number; time: number }>()

/**
 * Calls `tap` with the centre of an element, which it has to tap. If the last tap was at the same place, waits first,
 * because people look at what has appeared there. The app ignores a quicker tap as the second half of a double tap.
 */
async function waitAndTap(element: Locator, tap: (x: number, y: number) => Promise<void>) {
  const page = element.page()
  const { x, y } = await element.evaluate(getCentre)
  const lastTap = lastTaps.get(page)
  const isAtSamePlace = lastTap && Math.hypot(x - lastTap.x, y - lastTap.y) < 60
  if (isAtSamePlace) await sleep(lastTap.time + 500 - Date.now())
  await tap(x, y).finally(() => lastTaps.set(page, { x, y, time: Date.now() }))
}

/** Makes the `tap` method of all locators use `waitAndTap`, including those that a test creates itself. */
function makeLocatorsWaitBeforeTap(page: Page) {
  const locatorPrototype: Locator = Object.getPrototypeOf(page.locator('html'))
  const { tap } = locatorPrototype
  if (tap.name === 'waitBeforeTap') return
  locatorPrototype.tap = async function waitBeforeTap(options) {
    // A trial tap waits until the element can be tapped and has stopped moving. With `force`, even a trial really taps the
    // element, so skip the trial.
    if (!options?.force) await tap.call(this, { ...options, trial: true })
    if (!options?.trial) await waitAndTap(this, () => tap.call(this, options))
  }
}

/**
 * Returns whether an element is the main button of a popup, and users have to scroll the popup before they can see the
 * button. Users don't know that there is a button, but Playwright scrolls to it. This function runs in the page.
 */
function isMainButtonHiddenInPopup(element: Element) {
  const popup = element.closest('.van-popup')
  if (!popup || !element.matches('.lm-btn:not(.small)')) return false
  const button = element.getBoundingClientRect()
  const visibleArea = popup.getBoundingClientRect()
  return button.top < visibleArea.top || button.bottom > visibleArea.bottom
}

/**
 * Waits for a tap, and then repeats it at the position (x, y), even if another element has appeared there. `pause` is
 * the time between two taps in milliseconds. This function runs in the page.
 */
function repeatNextTap([x, y, repeatCount, pause]: readonly [number, number, number, number]) {
  function tapElementAtPosition(timeStamp: number) {
    const element = document.elementFromPoint(x, y) ?? document.body
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX: x, clientY: y })
    // Real taps also have the time at which the finger has touched the screen, even if a busy page handles them later.
    Object.defineProperty(click, 'timeStamp', { value: timeStamp })
    element.dispatchEvent(click)
  }
  async function repeatTap({ timeStamp }: Event) {
    for (let count = 1; count <= repeatCount; count++) {
      await new Promise((resolve) => setTimeout(resolve, pause))
      tapElementAtPosition(timeStamp + count * pause)
    }
  }
  globalThis.repeatedTaps = new Promise((resolve) => {
    addEventListener('click', (tap) => resolve(repeatTap(tap)), { capture: true, once: true })
  })
}

/**
 * Prepares a page for tests: it records all taps, and lets a test hold back or drop the server's responses. This
 * function runs in the page, before the app's own code.
 */
export function installTestHooks() {
  globalThis.tapCount = 0
  globalThis.tapTargets = []
  function recordTap({ target }: Event) {
    globalThis.tapCount++
    const element = target instanceof HTMLElement ? target : document.body
    globalThis.wasLastTapInDialog = Boolean(element.closest('.van-dialog'))
    globalThis.tapTargets.push(`<${element.localName}> ${element.innerText.trim().slice(0, 20)}`)
  }
  addEventListener('click', recordTap, true)

  const { fetch } = globalThis
  globalThis.fetch = async (...request) => {
    const response = await fetch(...request)
    await globalThis.responseBarrier
    return response
  }
}

declare global {
  /** The app gets no response before this promise resolves. If the promise rejects, the responses are lost. */
  var responseBarrier: Promise<void> | undefined
  /** Resolves `responseBarrier`, so that the app gets the responses. */
  var releaseResponses: (() => void) | undefined
  /** Keys of the values that `setStoredValues` has written to the local storage. */
  var testStorageKeys: string[] | undefined
  var tapCount: number
  /** Descriptions of the tapped elements. If a test fails, they show whether a tap has hit the wrong element. */
  var tapTargets: string[]
  /** Whether the last tap hit a dialog with a question or a message. */
  var wasLastTapInDialog: boolean | undefined
  /** Resolves after the last of several quick taps. */
  var repeatedTaps: Promise<void> | undefined
}

/** A phone that runs the app. Its methods do what a user does, and wait for what a user expects to see. */
export class Phone {
  /** Errors that the app has logged. */
  readonly errors: string[] = []
  /** Requests that the server has refused, each with the reason. */
  readonly refusedRequests: string[] = []
  /** Number of requests that are still waiting for a response. */
  pendingRequestCount = 0
  /** How long to wait for an element before tapping it or filling it in, in milliseconds. */
  timeout = defaultTimeout

  constructor(
    readonly page: Page,
    /** URL of the app. */
    readonly app: string,
    /** The only DevTools session of this page. Opening another one would reset the settings of this one. */
    readonly devtools: CDPSession,
  ) {
    page.on('pageerror', (error) => this.errors.push(error.stack ?? String(error)))
    page.on('console', (message) => {
      if (message.type() === 'error') this.errors.push(`${message.text()} ${message.location().url}`)
    })
    page.on('request', () => this.pendingRequestCount++)
    page.on('response', (response) => {
      const reason = response.headers().refused
      if (reason) this.refusedRequests.push(`${new URL(response.url()).pathname}: ${decodeURIComponent(reason)}`)
    })
    page.on('requestfinished', () => this.pendingRequestCount--)
    page.on('requestfailed', () => this.pendingRequestCount--)
  }

  // ---- starting the app and opening pages ----

  /** Opens a page by its URL. Starts the app if it isn't running. */
  async openPage(path: PagePath, query?: QueryValues) {
    await this.page.goto(`${this.app}#${pageUrl(path, query)}`)
    // The login page may already cover the opened page, so don't wait until the page is visible.
    const openedPage = this.screen.locator(`[data-page="${path}"]`).first()
    await this.explainFailure(this.waitForState(openedPage, 'attached'), `${path} doesn't open`)
  }

  /** Starts the app on the home tab, unless the app is already running. */
  async startApp() {
    if (this.page.url() !== 'about:blank') return
    await this.page.goto(this.app)
    await this.waitUntilLoaded()
  }

  /**
   * Closes all pages, opens another one, and waits until it has loaded. This is much faster than restarting the app. To
   * restore a page that was open before, pass the `id` of its entry in the browser's history.
   */
  async relaunch(path: PagePath, query?: QueryValues, id?: string) {
    await this.startApp()
    const hasOpened = await this.page.evaluate(
      ({ id, url }) => {
        const getTopPage = () => document.querySelector('[data-page]:not(.away)')
        const previousPage = getTopPage()
        // Pretend that the user has gone back to a point in the browser's history where only this page was open.
        history.replaceState({ stack: [[id ?? crypto.randomUUID(), url]] }, '', `#${url}`)
        dispatchEvent(new PopStateEvent('popstate'))

        const deadline = Date.now() + 20_000
        return new Promise<boolean>((resolve) => {
          const checkTopPage = () => {
            const hasChanged = getTopPage() !== previousPage
            if (hasChanged || Date.now() > deadline) resolve(hasChanged)
            else requestAnimationFrame(checkTopPage)
          }
          checkTopPage()
        })
      },
      { id, url: pageUrl(path, query) },
    )
    // The tests of all pages print this message after the page's path.
    if (!hasOpened) throw new Error("doesn't open")
    await this.waitUntilLoaded()
  }

  /** Closes the browser window. Its animations would otherwise continue and slow the machine down. */
  close() {
    return this.page.context().close()
  }

  // ---- changing the conditions ----

  /** Makes the screen narrower and doubles the text size, which users can do in the system settings. */
  async enlargeText() {
    await this.page.setViewportSize({ width: 360, height: 740 })
    await this.page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 200% !important }' })
  }

  /**
   * Writes values to the local storage, as if the user had visited another page before. Removes the values of the
   * previous call.
   */
  setStoredValues(values: Partial<Stored> = {}) {
    return this.page.evaluate((newValues) => {
      for (const key of globalThis.testStorageKeys ?? []) localStorage.removeItem(key)
      for (const [key, value] of Object.entries(newValues)) localStorage.setItem(key, JSON.stringify(value))
      globalThis.testStorageKeys = Object.keys(newValues)
    }, values)
  }

  /** Stops loading pictures from now on. Pages appear much faster without them. */
  async blockPictures() {
    await this.devtools.send('Network.enable')
    await this.devtools.send('Network.setBlockedURLs', { urls: ['*/img/*', '*/emoji/*', '*/h5/*'] })
  }

  /**
   * Holds back the requests whose URL matches a pattern, including those for the app's code. Returns a function that
   * sends them.
   */
  async holdRequests(urlPattern: string) {
    let sendRequests = () => {}
    const requestsReleased = new Promise<void>((resolve) => (sendRequests = resolve))
    await this.page.route(urlPattern, async (route) => {
      await requestsReleased
      await route.continue()
    })
    return sendRequests
  }

  /** Holds back all responses from now on, as if the server needed a lot of time. */
  holdResponses() {
    return this.page.evaluate(() => {
      globalThis.responseBarrier = new Promise((resolve) => (globalThis.releaseResponses = resolve))
    })
  }

  /** Drops all responses from now on, as if the phone had lost its connection. */
  dropResponses() {
    return this.page.evaluate(() => {
      globalThis.responseBarrier = Promise.reject(new TypeError('lost'))
      // The browser reports rejected promises without an error handler, so add one that does nothing.
      globalThis.responseBarrier.catch(() => {})
    })
  }

  /**
   * Stops holding back or dropping responses. Passes on the held responses, and waits until the page has loaded.
   */
  async deliverResponses() {
    await this.page.evaluate(() => {
      globalThis.responseBarrier = undefined
      globalThis.releaseResponses?.()
    })
    await this.waitUntilLoaded()
  }

  // ---- finding elements ----

  /** The whole screen, including overlays. No element matches while the app is still opening another page. */
  private get screen() {
    return this.page.locator('body:not(:has(#frame[aria-busy=true]))')
  }

  /** The page on top, without overlays and without the pages behind it. */
  get topPage() {
    return this.page.locator('.page:not(.away)')
  }

  /** Returns a locator for all visible elements that contain this text, or whose label or placeholder contains it. */
  locateText(text: string | RegExp) {
    const { screen } = this
    return screen
      .getByText(text)
      .or(screen.getByLabel(text))
      .or(screen.getByPlaceholder(text))
      .filter({ visible: true })
  }

  // ---- tapping and typing ----

  /** Taps the element with this text, label or placeholder. */
  tap(text: string | RegExp) {
    const { screen } = this
    // Prefer a button to a title with the same text. Also prefer an exact match: "删除" instead of "删除全部".
    const exactText = { name: text, exact: true }
    const candidates = [screen.getByRole('button', exactText), screen.getByText(text, exactText), this.locateText(text)]
    return this.actOnFirstVisible(candidates, `"${text}" can't be tapped`, (element) => this.tapElement(element))
  }

  /**
   * Taps an element. On a busy machine, the page may receive the tap after Playwright has reported a timeout. Wait for
   * such a late tap before reporting the error, because the caller would otherwise tap a second time.
   */
  async tapElement(element: Locator) {
    const previousTapCount = await this.page.evaluate(() => globalThis.tapCount)
    const waitForTap = () =>
      this.page.waitForFunction((count) => globalThis.tapCount > count, previousTapCount, {
        timeout: attemptTimeout,
        polling: 100,
      })
    try {
      if (await element.evaluate(isMainButtonHiddenInPopup, undefined, { timeout: attemptTimeout })) {
        this.errors.push(`The button "${await element.innerText()}" is outside the visible part of its popup.`)
      }
      await element.tap({ timeout: attemptTimeout })
    } catch (tapError) {
      // A busy page can't report the tap yet, so don't start the timeout before the page responds.
      await this.page.evaluate(() => {})
      await waitForTap().catch(() => {
        throw tapError
      })
    }
  }

  /** Waits until an element can be tapped. Returns its locator. */
  private async waitForTapTarget(target: string | RegExp | Locator) {
    const isText = typeof target === 'string' || target instanceof RegExp
    const element = isText ? this.locateText(target).last() : target
    await element.tap({ trial: true })
    await this.page.waitForFunction(acceptsTaps)
    return element
  }

  /**
   * Taps an element several times, as fast as a finger can. If the element moves away, the later taps hit the element
   * that has taken its place. The page triggers these taps itself, because Playwright is too slow on a busy machine.
   */
  async tapRepeatedly(target: string | RegExp | Locator, { times = 2, pause = 100 } = {}) {
    await waitAndTap(await this.waitForTapTarget(target), async (x, y) => {
      await this.page.evaluate(repeatNextTap, [x, y, times - 1, pause] as const)
      await this.page.touchscreen.tap(x, y)
      await this.page.evaluate(() => globalThis.repeatedTaps)
    })
  }

  /** Changes something on the server, and taps an element before the app can notice the change. */
  async tapRightAfter(changeServer: () => void, text: string | RegExp) {
    await waitAndTap(await this.waitForTapTarget(text), (x, y) => {
      changeServer()
      return this.page.touchscreen.tap(x, y)
    })
  }

  /** Fills in the field with this label or placeholder. */
  fillIn(field: string | RegExp, text: string) {
    const { screen } = this
    const fields = screen.getByLabel(field).or(screen.getByPlaceholder(field))
    return this.actOnFirstVisible([fields], `"${field}" can't be filled in`, (element) =>
      element.fill(text, { timeout: attemptTimeout }),
    )
  }

  /** Returns whether a user is signed in on this phone. */
  isSignedIn() {
    return this.page.evaluate(() => Boolean(localStorage.token_mobile))
  }

  /** Waits for the login page, and signs in. */
  async signIn(mobile: string) {
    await this.expectPage('pages/login/login')
    await this.fillIn('请输入手机号码', mobile)
    await this.fillIn('请输入密码', 'qinghe123')
    await this.tap('我已同意并阅读')
    await this.tap('登录')
  }

  /** Chooses the balance as payment method, and enters the payment password. */
  async payWithBalance() {
    await this.tap(/^余额/)
    const keypad = this.page.locator('.keys').last()
    for (const digit of '123456') await keypad.getByText(digit, { exact: true }).tap()
  }

  // ---- waiting for the expected result ----

  /** Waits until a text is visible. Throws an error if it doesn't appear in time. */
  expectText(text: string | RegExp) {
    return this.explainFailure(this.waitForState(this.locateText(text).first()), `"${text}" isn't visible`)
  }

  /** Waits until a text is no longer visible. Throws an error if it doesn't disappear in time. */
  async expectNoText(text: string | RegExp) {
    await this.screen.waitFor()
    return this.explainFailure(this.waitForState(this.locateText(text).first(), 'hidden'), `"${text}" is still visible`)
  }

  /** Waits until a page is on top. Throws an error if another page is still on top after the timeout. */
  expectPage(path: PagePath) {
    const topPage = this.screen.locator(`[data-page="${path}"]:not(.away)`)
    return this.explainFailure(this.waitForState(topPage), `${path} isn't on top`)
  }

  /** Waits until the app has received and rendered the responses to all its requests. */
  async waitUntilLoaded() {
    // The app may send further requests after a response, so wait for two frames in a row without pending requests.
    let idleFrames = 0
    while (idleFrames < 2) {
      await this.page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))))
      idleFrames = this.pendingRequestCount ? 0 : idleFrames + 1
    }
  }

  /** Waits until the page has replaced its skeletons with content. Continues after a timeout without an error. */
  async waitForContent() {
    const hasNoSkeletons = () => {
      const skeletons = document.querySelectorAll('[data-page]:not(.away) :is(.lm-bone, [aria-label=加载中])')
      return ![...skeletons].some((skeleton) => skeleton.checkVisibility())
    }
    await this.page.waitForFunction(hasNoSkeletons, undefined, { timeout: defaultTimeout }).catch(() => {})
  }

  /**
   * Waits for a visible element, and runs an action on it. Tries again if the action fails, for example because the
   * element has disappeared. Earlier locators have priority. The last locator must match all elements that the others
   * match.
   */
  private actOnFirstVisible(locators: Locator[], errorMessage: string, action: (element: Locator) => Promise<void>) {
    const candidates = locators.map((locator) => locator.filter({ visible: true }).first())
    const deadline = Date.now() + this.timeout

    const findVisibleElement = async () => {
      for (const candidate of candidates) if (await candidate.count()) return candidate
      return undefined
    }
    const tryUntilDeadline = async () => {
      for (;;) {
        await this.waitForState(candidates.at(-1)!, 'visible', deadline)
        // Wait until the app accepts taps. Playwright would only repeat an ignored tap after half a second.
        await this.page.waitForFunction(acceptsTaps)
        const element = await findVisibleElement()
        if (!element) continue
        try {
          return await action(element)
        } catch (error) {
          if (Date.now() > deadline) throw error
        }
      }
    }
    return this.explainFailure(tryUntilDeadline(), errorMessage)
  }

  /**
   * Waits until an element is visible, hidden or attached to the document. The longer Playwright waits, the less often
   * it checks the element, so this method starts a new wait every two seconds.
   */
  private async waitForState(
    element: Locator,
    state: 'visible' | 'hidden' | 'attached' = 'visible',
    deadline = Date.now() + defaultTimeout,
  ) {
    for (;;) {
      try {
        return await element.waitFor({ state, timeout: attemptTimeout })
      } catch (error) {
        if (Date.now() > deadline) throw error
      }
    }
  }

  /** If a promise rejects, throws an error that shows the text on the screen, the last taps and the app's errors. */
  private async explainFailure(result: Promise<void>, errorMessage: string) {
    try {
      await result
    } catch {
      const screenText = await this.page.locator('body').innerText()
      const lastTaps = await this.page.evaluate(() => globalThis.tapTargets?.slice(-5).join(', '))
      const details = [screenText, `Last taps: ${lastTaps}`, ...this.errors]
      throw new Error([`${errorMessage}. Text on the screen:`, ...details].join('\n'))
    }
  }
}
