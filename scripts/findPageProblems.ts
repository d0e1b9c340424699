import type { PagePath } from '../src/runtime/pages.ts'
import type { QueryValues } from '../src/runtime/pageUrl.ts'
import { setFault, type Corruption } from '../server/faults.ts'
import { safeAreaInsets, type Phone } from './phone.ts'

/*
 * Finds problems that every page could have, such as an empty screen or a button that is too small. The tests open all
 * pages several times: with valid replies, with corrupted ones, and with errors. `npm run look` does the same with one
 * page.
 */

/**
 * The test runs, and how each of them corrupts the server's replies. In the run `refused`, the server returns errors.
 */
export const testRuns = {
  good: [],
  missing: ['missing'],
  kinds: ['text', 'kind'],
  long: ['long', 'ids', 'gaps'],
  parts: ['parts'],
  payload: ['payload'],
  refused: [],
} satisfies Record<string, Corruption[]>
export type TestRun = keyof typeof testRuns

/**
 * Fields by which the app recognises the user and their roles, for each API path. Without them, the app would open
 * another page instead of the tested one.
 */
const identityFields = {
  '/api/user/userInfo': ['id'],
  '/api/merchant/getMerchant': ['id'],
  '/api/merchant/Merchant_status': ['status', 'jiankong_status'],
  '/api/merchant/merTzStatus': ['new_type'],
  '/api/niu/checkAuth': ['auth'],
  '/api/run_order/staffLogin': ['merchant_message_id'],
}

/** Makes the local server corrupt or refuse its replies from now on, as the test run requires. */
export function startTestRun(run: TestRun) {
  // Remove the faults of the previous run.
  for (const path of ['/api/*', ...Object.keys(identityFields)]) setFault({ path })
  if (run === 'good') return

  const isRefused = run === 'refused'
  setFault(isRefused ? { path: '/api/*', refuse: '系统繁忙' } : { path: '/api/*', damage: testRuns[run] })
  // These faults override parts of the fault above, because the server combines all faults that match a path.
  for (const [path, fields] of Object.entries(identityFields)) {
    setFault(isRefused ? { path, refuse: undefined } : { path, keeps: fields })
  }
}

/** Opens a page and returns its problems. The server must already send the replies of the test run. */
export const findPageProblems = (run: TestRun, phone: Phone, path: PagePath, query?: QueryValues) =>
  run === 'good'
    ? findProblemsWithValidReplies(phone, path, query)
    : findProblemsWithBadReplies(run, phone, path, query)

interface InspectionOptions {
  /** Only check the text, also check the layout, or check the labels for screen readers as well. */
  scope: 'text' | 'layout' | 'all'
  statusBarHeight: number
  homeIndicatorHeight: number
}

/**
 * Returns the text on the screen and the problems of the page on top. This function runs in the page, so it can't use
 * anything that is defined outside of it.
 */
async function inspectPage({ scope, statusBarHeight, homeIndicatorHeight }: InspectionOptions) {
  const page = document.querySelector<HTMLElement>('[data-page]:not(.away)')!
  const scroller = page.querySelector<HTMLElement>('.scroller') ?? page
  const content = page.querySelector<HTMLElement>('.scroller > .content') ?? page
  const problems = new Set<string>()

  const abbreviate = (text: string) => text.trim().replace(/\s+/g, ' ').slice(0, 24)

  /**
   * Finishes all animations, because moving elements don't have their final size yet. Endless ones can't be finished.
   */
  async function finishAnimations() {
    const animations = document.getAnimations()
    const finiteAnimations = animations.filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    for (const animation of finiteAnimations) animation.finish()
    // Vue removes elements that were fading out in the next frame, such as a dialog of the previous page.
    if (finiteAnimations.length) await new Promise(requestAnimationFrame)
    // After something has opened, the app ignores taps for a moment. Elements can't be found by position until then.
    document.querySelector<HTMLElement>('#frame')!.style.pointerEvents = ''
  }

  /** Returns all visible lines of text, including the content of form fields. */
  function getTextLines() {
    const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')]
    const fieldTexts = fields
      .filter((field) => field.checkVisibility())
      .flatMap(({ value, placeholder }) => [value, placeholder])
    const lines = [document.body.innerText, ...fieldTexts].flatMap((text) => text.split('\n'))
    return lines.map((line) => line.trim()).filter(Boolean)
  }

  function getSelectedTabs() {
    const tabs = [...document.querySelectorAll<HTMLElement>('[aria-selected=true]')]
    const visibleTabs = tabs.filter((tab) => tab.checkVisibility())
    // Leave out the number of items after a tab's name, because it may load later.
    return visibleTabs.map((tab) => abbreviate(tab.innerText.replace(/\s*\d+$/, '')))
  }

  await finishAnimations()
  const isLoading = page.querySelector('.lm-bone, [aria-label=加载中]')?.checkVisibility() ?? false
  const lines = getTextLines()
  for (const line of lines) {
    const hasInvalidValue = /\b(undefined|null|NaN)\b|\[object Object\]/.test(line)
    if (hasInvalidValue) problems.add(`shows "${abbreviate(line)}"`)
  }
  const hasContent = content.innerText.trim() || content.querySelector('img, svg, canvas, video, iframe, input, .i')
  if (!hasContent) problems.add('is blank')
  const selectedTabs = getSelectedTabs()
  if (scope === 'text') return { lines, selectedTabs, isLoading, problems: [...problems] }

  const pagesWithoutBackButton = ['tabBar/', 'third_goods/cart/cart', '/guide1', '/guide2', '/downloadApp']
  const needsBackButton = !pagesWithoutBackButton.some((path) => page.dataset.page!.includes(path))
  if (needsBackButton && !page.querySelector('[aria-label=返回]')) problems.add('has no back button')
  if ([page, scroller].some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)) {
    problems.add('is wider than the screen')
  }

  const visibleElements = [...document.querySelectorAll<HTMLElement>('#frame *')].filter(
    (element) =>
      element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) && !element.closest('.van-toast'),
  )

  // Vue stores the event listeners of an element in a property whose key is a symbol with the description `_vei`.
  const hasClickListener = (element: HTMLElement) =>
    Object.getOwnPropertySymbols(element).some(
      (key) => key.description === '_vei' && 'onClick' in (element as unknown as Record<symbol, object>)[key]!,
    )
  const isButton = (element: HTMLElement) => element.matches('button, a[href], [role=button]')
  function isTapTarget(element: HTMLElement) {
    if (element.matches('button, a[href]')) return true
    // The title of a card can be a button for screen readers only. The card around it has the listener then.
    if (!hasClickListener(element)) return false
    // Rows of form fields and articles also listen for taps, but they aren't buttons.
    return isButton(element) || !element.closest('.van-field, .rich')
  }
  const tapTargets = new Set(visibleElements.filter(isTapTarget))
  const isInTapTarget = (element: HTMLElement | null): boolean =>
    element !== null && (tapTargets.has(element) || isInTapTarget(element.parentElement))

  // ---- labels for screen readers ----

  const hasLabel = (element: HTMLElement) =>
    [element, ...element.querySelectorAll<HTMLElement>('[aria-label], [alt]')].some(
      (part) => part.innerText?.trim() || part.ariaLabel || part.getAttribute('alt'),
    )
  function checkLabel(element: HTMLElement) {
    if (isButton(element) && !hasLabel(element)) {
      problems.add(`has a button without a label: ${element.className || element.innerHTML}`)
    }
    const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement
    if (!isField || element.type === 'file') return
    if (!element.placeholder && !element.ariaLabel && ![...(element.labels ?? [])].some(hasLabel)) {
      problems.add(`has a field without a label: ${element.className || element.type}`)
    }
  }
  if (![...page.querySelectorAll<HTMLElement>('[aria-level="1"]')].some(hasLabel)) problems.add('has no title')
  if (scope === 'all') visibleElements.forEach(checkLabel)

  // ---- text that is cut off ----

  const pageText = lines.join('\n')
  for (const element of visibleElements) {
    const isTooWide = element.scrollWidth > element.clientWidth + 1
    const isTooHigh = element.scrollHeight > element.clientHeight + 1
    if (!isTooWide && !isTooHigh) continue
    const { textOverflow, webkitLineClamp, overflowX } = getComputedStyle(element)
    const isCutOff = (isTooWide && textOverflow === 'ellipsis') || (isTooHigh && webkitLineClamp !== 'none')
    const text = element.innerText.trim()
    if (!isCutOff || overflowX === 'visible' || !text) continue
    // The user can read the whole text after a tap, or in another place of this page.
    const isReadableElsewhere = isInTapTarget(element) || pageText.split(text).length > 2
    if (!isReadableElsewhere) problems.add(`cuts off "${abbreviate(text)}"`)
  }

  // ---- buttons that are too small for a finger ----

  const initialScrollTop = scroller.scrollTop
  const isHitAt = (element: HTMLElement, x: number, y: number) => element.contains(document.elementFromPoint(x, y))
  const checkedStyles = new Set<string>()
  for (const element of tapTargets) {
    const { height, width } = element.getBoundingClientRect()
    // Only check one of several buttons that look the same.
    const style = `${element.tagName} ${element.className} ${element.parentElement?.className}`
    if (!height || !width || height > 43 || checkedStyles.has(style)) continue
    checkedStyles.add(style)

    element.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    const box = element.getBoundingClientRect()
    const [centreX, centreY] = [box.x + box.width / 2, box.y + box.height / 2]
    const isCovered = !isHitAt(element, centreX, centreY)
    const isAtScreenEdge = centreY < 21 || centreY > innerHeight - 21
    if (isCovered || isAtScreenEdge) continue
    // Padding or a pseudo-element can make the tappable area larger than the element's box.
    const hasLargeTapArea = isHitAt(element, centreX, centreY - 21) && isHitAt(element, centreX, centreY + 21)
    if (hasLargeTapArea) continue
    const hasDescriptiveText = /\D/.test(element.innerText.trim())
    const name = hasDescriptiveText ? element.innerText : element.ariaLabel || element.className || element.tagName
    problems.add(`has a button that is only ${Math.round(height)} px high: ${abbreviate(name)}`)
  }

  // ---- text behind the status bar and the home indicator ----

  /** Returns the texts at this distance from the screen's upper edge, unless something covers them. */
  function getTextsAt(y: number) {
    const texts = new Set<string>()
    for (let x = 8; x < innerWidth; x += 12) {
      for (const node of document.elementFromPoint(x, y)?.childNodes ?? []) {
        if (node.nodeType !== Node.TEXT_NODE || !node.textContent?.trim()) continue
        const range = document.createRange()
        range.selectNodeContents(node)
        const isAtPosition = [...range.getClientRects()].some(
          (box) => box.left <= x && box.right >= x && box.top <= y && box.bottom >= y,
        )
        if (isAtPosition) texts.add(abbreviate(node.textContent))
      }
    }
    return texts
  }
  function checkTextsAt(heights: number[], coveringPart: string) {
    for (const height of heights) {
      const [text] = getTextsAt(height)
      if (text !== undefined) problems.add(`shows "${text}" behind the ${coveringPart}`)
    }
  }
  async function scrollTo(top: number) {
    scroller.scrollTo({ top, behavior: 'instant' })
    // The status bar gets a background after the page has received the scroll event.
    await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
  }

  const statusBarHeights = [statusBarHeight / 4, statusBarHeight / 2, statusBarHeight - 8]
  await scrollTo(0)
  checkTextsAt(statusBarHeights, 'status bar')
  await scrollTo(150)
  if (scroller.scrollTop > 20) checkTextsAt(statusBarHeights, 'status bar after scrolling')
  // Don't wait after scrolling to the end, because lists load more rows there.
  scroller.scrollTo({ top: scroller.scrollHeight, behavior: 'instant' })
  const homeIndicatorHeights = [homeIndicatorHeight - 6, homeIndicatorHeight / 2, 4]
  checkTextsAt(
    homeIndicatorHeights.map((height) => innerHeight - height),
    'home indicator',
  )
  scroller.scrollTo({ top: initialScrollTop, behavior: 'instant' })

  return { lines, selectedTabs, isLoading, problems: [...problems] }
}

const inspectTopPage = (phone: Phone, scope: InspectionOptions['scope']) =>
  phone.page.evaluate(inspectPage, {
    scope,
    statusBarHeight: safeAreaInsets.top,
    homeIndicatorHeight: safeAreaInsets.bottom,
  })

/**
 * Returns whether a page is still on top. Some pages open another one, for example if they don't recognise the user.
 */
const isStillOnTop = async (phone: Phone, path: PagePath) =>
  (await phone.page.locator(`[data-page="${path}"]:not(.away)`).count()) > 0

/** Waits until the page has loaded, and inspects it. */
async function inspectLoadedPage(phone: Phone, path: PagePath, scope: InspectionOptions['scope']) {
  await phone.waitForContent()
  const { lines, selectedTabs, isLoading, problems } = await inspectTopPage(phone, scope)
  // If the page has opened another one, that page may still be loading.
  if (isLoading && (await isStillOnTop(phone, path))) problems.push('never finishes loading')
  return { lines, selectedTabs, problems }
}

const quoteAbbreviated = (line: string) => `"${line.slice(0, 24)}"`

/**
 * Returns whether a line contains a number or says that something doesn't exist. The app only knows such facts after
 * the server has replied.
 */
const containsFact = (line: string) =>
  /\d|没有|暂无|还没|未|无$|为空|不是/.test(line) && !/加载|没有查到|重试/.test(line)

/**
 * Opens a page three times: while the responses are held back, with all responses, and while they are lost. The page
 * must not state anything that it can't know yet.
 */
async function findProblemsWithValidReplies(phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.holdResponses()
  await phone.relaunch(path, query)
  const beforeReplies = await inspectTopPage(phone, 'text')
  await phone.deliverResponses()
  const { lines, selectedTabs, problems } = await inspectLoadedPage(phone, path, 'all')

  const isCurrentTime = (line: string) => Math.abs(Date.parse(line) - Date.now()) < 60_000
  /** Returns whether a line is a countdown that has continued in the meantime, by up to five seconds. */
  const isCountdown = (line: string) =>
    /^\d+$/.test(line) && [1, 2, 3, 4, 5].some((seconds) => lines.includes(String(Number(line) - seconds)))
  const findWrongFacts = (earlierLines: string[]) =>
    earlierLines.filter(
      (line) => containsFact(line) && !lines.includes(line) && !isCurrentTime(line) && !isCountdown(line),
    )

  for (const line of findWrongFacts(beforeReplies.lines)) {
    problems.push(`shows ${quoteAbbreviated(line)} before the server replies`)
  }
  if (selectedTabs.length) {
    // After loading, a tab can have the number of its items behind its name.
    const isStillSelected = (tab: string) => selectedTabs.some((selectedTab) => selectedTab.startsWith(tab))
    const deselectedTabs = beforeReplies.selectedTabs.filter((tab) => !isStillSelected(tab))
    problems.push(...deselectedTabs.map((tab) => `opens the tab "${tab}" and then switches to another one`))
  }
  problems.push(
    ...phone.refusedRequests.splice(0).map((request) => `sends a request that the server refuses: ${request}`),
  )

  await phone.dropResponses()
  await phone.relaunch(path, query)
  const withoutReplies = await inspectTopPage(phone, 'text')
  const isOnTop = await isStillOnTop(phone, path)
  await phone.deliverResponses()
  phone.refusedRequests.length = 0
  for (const line of isOnTop ? findWrongFacts(withoutReplies.lines) : []) {
    problems.push(`shows ${quoteAbbreviated(line)} without a reply from the server`)
  }
  return [...new Set([...phone.errors.splice(0), ...problems])]
}

/**
 * Returns whether a line says that the user has none of something, such as coupons. If the server has refused the
 * request, the app can't know that.
 */
const saysUserHasNone = (line: string) => /暂无|还没有|您还不是|(^|\D)0张/.test(line)

/** Opens a page while the server corrupts or refuses its replies. */
async function findProblemsWithBadReplies(run: TestRun, phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.relaunch(path, query)
  // Only valid replies and very long texts can reveal problems with the layout.
  const { lines, problems } = await inspectLoadedPage(phone, path, run === 'long' ? 'layout' : 'text')

  const isRefusedPage = run === 'refused' && (await isStillOnTop(phone, path))
  const linesAboutNone = isRefusedPage ? lines.filter(saysUserHasNone) : []
  if (linesAboutNone.length) {
    // A line that appears before any reply is about the phone itself, for example about a stored value. Such a line is
    // fine.
    await phone.holdResponses()
    await phone.relaunch(path, query)
    const beforeReplies = await inspectTopPage(phone, 'text')
    await phone.deliverResponses()
    // A line can also belong to a toast of the previous page. Such a line doesn't appear a second time.
    await phone.relaunch(path, query)
    await phone.waitForContent()
    const secondAttempt = await inspectTopPage(phone, 'text')
    const wrongLines = linesAboutNone.filter(
      (line) => !beforeReplies.lines.includes(line) && secondAttempt.lines.includes(line),
    )
    problems.push(
      ...wrongLines.map((line) => `shows ${quoteAbbreviated(line)} although the server refused the request`),
    )
  }
  phone.refusedRequests.length = 0
  // With a corrupted URL, a picture can't load.
  const errors = phone.errors.splice(0).filter((error) => !error.includes('Failed to load resource'))
  return [...new Set([...errors, ...problems])]
}
