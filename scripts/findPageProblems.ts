import { longNameText, setFault, type Corruption } from '../server/faults.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import type { QueryValues } from '../src/runtime/pageUrl.ts'
import { safeAreaInsets, type Phone } from './phone.ts'

/*
 * Finds problems that any page could have, such as an empty screen or a button that is too small. The tests open every
 * page several times, while the local server sends valid replies, corrupted replies and error messages. `npm run look`
 * does the same with a single page.
 */

/**
 * The test runs, and how the server corrupts its replies in each of them. In the run `refused`, the server refuses all
 * requests instead.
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
 * Reply fields that identify the user and their roles, keyed by API path. The server never corrupts these fields.
 * Otherwise, the app would open another page instead of the tested one.
 */
const identityFields = {
  '/api/user/userInfo': ['id'],
  '/api/merchant/getMerchant': ['id'],
  '/api/merchant/Merchant_status': ['status', 'jiankong_status'],
  '/api/merchant/merTzStatus': ['new_type'],
  '/api/niu/checkAuth': ['auth'],
  '/api/run_order/staffLogin': ['merchant_message_id'],
}

/** Makes the local server send the replies of a test run from now on: valid ones, corrupted ones or error messages. */
export function startTestRun(run: TestRun) {
  // Remove the faults of the previous run.
  for (const path of ['/api/*', ...Object.keys(identityFields)]) setFault({ path })
  if (run === 'good') return

  const isRefused = run === 'refused'
  setFault(isRefused ? { path: '/api/*', refuse: '系统繁忙' } : { path: '/api/*', damage: testRuns[run] })
  // The server combines all faults that match a path, so these faults override parts of the one above.
  for (const [path, fields] of Object.entries(identityFields)) {
    setFault(isRefused ? { path, refuse: undefined } : { path, keeps: fields })
  }
}

/** Opens a page and returns its problems. Call `startTestRun` before, so that the server sends the right replies. */
export const findPageProblems = (run: TestRun, phone: Phone, path: PagePath, query?: QueryValues) =>
  run === 'good'
    ? findProblemsWithValidReplies(phone, path, query)
    : findProblemsWithBadReplies(run, phone, path, query)

interface InspectionOptions {
  /** Parts of the page to check: only the text, the text and the layout, or also the labels for screen readers. */
  scope: 'text' | 'layout' | 'all'
  statusBarHeight: number
  homeIndicatorHeight: number
  /** Part of each name that the page may cut off. */
  longNameText: string
}

/**
 * Returns the text on the screen and the problems of the page on top. This function runs in the page, so it can't use
 * anything that is defined outside of it.
 */
async function inspectPage({ scope, statusBarHeight, homeIndicatorHeight, longNameText }: InspectionOptions) {
  const page = document.querySelector<HTMLElement>('[data-page]:not(.away)')!
  const scroller = page.querySelector<HTMLElement>('.scroller') ?? page
  const content = page.querySelector<HTMLElement>('.scroller > .content') ?? page
  const problems = new Set<string>()

  const abbreviate = (text: string) => text.trim().replace(/\s+/g, ' ').slice(0, 24)

  /**
   * Skips to the end of all animations, because moving elements don't have their final size yet. Endless animations
   * continue.
   */
  async function finishAnimations() {
    const animations = document.getAnimations()
    const finiteAnimations = animations.filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    for (const animation of finiteAnimations) animation.finish()
    // Wait for the next frame, in which Vue removes elements that have faded out, such as the previous page's dialog.
    if (finiteAnimations.length) await new Promise(requestAnimationFrame)
    // After a page or an overlay has opened, the app ignores taps for a moment. Enable them now, because
    // `elementFromPoint` doesn't find elements that ignore taps.
    document.querySelector('#frame')!.classList.remove('taps-blocked')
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
    // Leave out the number of items after a tab's name, because the number may load later than the name.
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
    // Some elements are only buttons for screen readers, such as a card's title. The card itself listens for taps then.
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
  const stylesOfCutOffText = new Set<string>()
  for (const element of visibleElements) {
    const isTooWide = element.scrollWidth > element.clientWidth + 1
    const isTooHigh = element.scrollHeight > element.clientHeight + 1
    if (!isTooWide && !isTooHigh) continue
    const { textOverflow, webkitLineClamp, overflowX } = getComputedStyle(element)
    const isCutOff = (isTooWide && textOverflow === 'ellipsis') || (isTooHigh && webkitLineClamp !== 'none')
    const text = element.innerText.trim()
    if (!isCutOff || overflowX === 'visible' || !text) continue
    // The user can read the whole text after a tap, or the page also shows it somewhere else. A page's title is usually
    // the text that the user has tapped on the previous page.
    const isTitle = element.closest('.lm-nav') !== null
    const isReadableElsewhere = isTitle || isInTapTarget(element) || pageText.split(text).length > 2
    // Only report one of several texts that look the same, such as the rows of a list.
    const style = `${element.tagName} ${element.className} ${element.parentElement?.className}`
    if (isReadableElsewhere || text.includes(longNameText) || stylesOfCutOffText.has(style)) continue
    stylesOfCutOffText.add(style)
    problems.add(`cuts off "${abbreviate(text)}"`)
  }

  // ---- buttons that are too small for a finger ----

  const minTapHeight = 43
  const halfTapHeight = 21
  const initialScrollTop = scroller.scrollTop
  const isHitAt = (element: HTMLElement, x: number, y: number) => element.contains(document.elementFromPoint(x, y))
  const checkedStyles = new Set<string>()
  for (const element of tapTargets) {
    const { height, width } = element.getBoundingClientRect()
    // Only check one of several buttons that look the same.
    const style = `${element.tagName} ${element.className} ${element.parentElement?.className}`
    if (!height || !width || height > minTapHeight || checkedStyles.has(style)) continue
    checkedStyles.add(style)

    element.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    const box = element.getBoundingClientRect()
    const [centreX, centreY] = [box.x + box.width / 2, box.y + box.height / 2]
    const isCovered = !isHitAt(element, centreX, centreY)
    const isAtScreenEdge = centreY < halfTapHeight || centreY > innerHeight - halfTapHeight
    if (isCovered || isAtScreenEdge) continue
    // Padding or a pseudo-element can make the tappable area larger than the element's box.
    const hasLargeTapArea =
      isHitAt(element, centreX, centreY - halfTapHeight) && isHitAt(element, centreX, centreY + halfTapHeight)
    if (hasLargeTapArea) continue
    // A mere number wouldn't tell the reader of the report which button is meant.
    const hasDescriptiveText = /\D/.test(element.innerText.trim())
    const name = hasDescriptiveText ? element.innerText : element.ariaLabel || element.className || element.tagName
    problems.add(`has a button that is only ${Math.round(height)} px high: ${abbreviate(name)}`)
  }

  // ---- text behind the status bar and the home indicator ----

  /** Returns the visible texts at a distance of `y` pixels from the upper edge of the screen. */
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
    // Wait for the scroll event, after which the page shows a background behind the status bar.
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
    longNameText,
  })

/**
 * Returns whether a page is still on top. Some pages open another one, for example if they don't recognise the user.
 */
const isStillOnTop = async (phone: Phone, path: PagePath) =>
  (await phone.page.locator(`[data-page="${path}"]:not(.away)`).count()) > 0

/** Waits for the title for screen readers. The app adds it after the first page is visible. */
const waitForTitle = ({ topPage }: Phone) =>
  topPage
    .locator('[aria-level="1"]')
    .first()
    .waitFor({ state: 'attached', timeout: 5000 })
    .catch(() => {})

/** Waits until the page has loaded, and inspects it. */
async function inspectLoadedPage(phone: Phone, path: PagePath, scope: InspectionOptions['scope']) {
  await phone.waitForContent()
  if (scope !== 'text') await waitForTitle(phone)
  const { lines, selectedTabs, isLoading, problems } = await inspectTopPage(phone, scope)
  if (await isStillOnTop(phone, path)) {
    if (isLoading) problems.push('never finishes loading')
    return { lines, selectedTabs, problems }
  }
  // The page has opened another one, which may still be loading and therefore blank.
  return { lines, selectedTabs, problems: problems.filter((problem) => problem !== 'is blank') }
}

const quoteAbbreviated = (line: string) => `"${line.slice(0, 24)}"`

/**
 * Returns whether a line contains a number or says that something doesn't exist. The app can't know such facts before
 * the server has replied. Messages about loading and retrying don't count.
 */
const containsFact = (line: string) =>
  /\d|没有|暂无|还没|未|无$|为空|不是/.test(line) && !/加载|没有查到|重试/.test(line)

/**
 * Inspects a page before the server's responses arrive, after they have arrived, and after they were lost. Without the
 * responses, the page must not state facts that it can't know.
 */
async function findProblemsWithValidReplies(phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.holdResponses()
  await phone.relaunch(path, query)
  const beforeReplies = await inspectTopPage(phone, 'text')
  await phone.deliverResponses()
  const { lines, selectedTabs, problems } = await inspectLoadedPage(phone, path, 'all')

  const isCurrentTime = (line: string) => Math.abs(Date.parse(line) - Date.now()) < 60_000
  /** Returns whether a line is a countdown. The loaded page then shows a number that is up to five seconds lower. */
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
    // After loading, a tab can show the number of its items after its name.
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
  const hasStayedOnTop = await isStillOnTop(phone, path)
  await phone.deliverResponses()
  phone.refusedRequests.length = 0
  if (hasStayedOnTop) {
    for (const line of findWrongFacts(withoutReplies.lines)) {
      problems.push(`shows ${quoteAbbreviated(line)} without a reply from the server`)
    }
  }
  return [...new Set([...phone.errors.splice(0), ...problems])]
}

/** Returns whether a line says that the user doesn't have something, such as coupons. */
const saysUserHasNone = (line: string) => /暂无|还没有|您还不是|(^|\D)0张/.test(line)

/**
 * Pages that may show facts although the server refuses their requests. The facts are part of the app, such as numbered
 * instructions and the current time, or have already loaded on an earlier page.
 */
const pagesWithKnownFacts: PagePath[] = [
  'pages/appmerchant/index/balance/balance',
  'pages/buysellcattle/video/video',
  'pages/buysellcattle/video/yundongjulu',
  'pages/my/merchans_apply/merchans_apply',
  'pages/my/merchans_apply/merchans_apply2',
]

/** Opens a page while the server corrupts or refuses its replies. */
async function findProblemsWithBadReplies(run: TestRun, phone: Phone, path: PagePath, query?: QueryValues) {
  await phone.relaunch(path, query)
  // Only valid replies and very long texts can reveal problems with the layout.
  const { lines, problems } = await inspectLoadedPage(phone, path, run === 'long' ? 'layout' : 'text')

  // If the server has refused all requests, the page can't know any facts.
  const isRefusedPage = run === 'refused' && (await isStillOnTop(phone, path))
  const mayShowFacts = pagesWithKnownFacts.includes(path)
  const isSuspicious = (line: string) => saysUserHasNone(line) || (containsFact(line) && !mayShowFacts)
  const suspiciousLines = isRefusedPage ? lines.filter(isSuspicious) : []
  if (suspiciousLines.length) {
    // Accept lines that appear before any reply. They are about data on the phone, such as a stored value.
    await phone.holdResponses()
    await phone.relaunch(path, query)
    const beforeReplies = await inspectTopPage(phone, 'text')
    await phone.deliverResponses()
    // Also accept lines that don't appear a second time. They belong to a toast of the previous page.
    await phone.relaunch(path, query)
    await phone.waitForContent()
    const secondAttempt = await inspectTopPage(phone, 'text')
    const wrongLines = suspiciousLines.filter(
      (line) => !beforeReplies.lines.includes(line) && secondAttempt.lines.includes(line),
    )
    problems.push(
      ...wrongLines.map((line) => `shows ${quoteAbbreviated(line)} although the server refused the request`),
    )
  }
  phone.refusedRequests.length = 0
  // Ignore pictures that can't load because the server has corrupted their URLs.
  const errors = phone.errors.splice(0).filter((error) => !error.includes('Failed to load resource'))
  return [...new Set([...errors, ...problems])]
}
