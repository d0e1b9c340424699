import { markRaw, nextTick, shallowReactive, toRaw, type Component, type ComponentCustomOptions } from 'vue'
import type { PagePath } from './pages'
import { homePage, isTab, windowDefaults, type TabPath, type WindowSettings } from './window'
import { showConfirm, toast } from '@/common/feedback'
import { closeTopOverlay, signalPageLeave, blockTapsFromOtherSite, blockTaps, activeOverlays } from '@/common/overlays'
import { AbortedError, toastNoResponse } from '@/common/errors'
import { withLoading } from '@/common/withLoading'
import { pageUrl, parseUrl, type Query, type QueryValues } from './pageUrl'
import { $emit } from './events'
import LoadFailed from './LoadFailed.vue'
import { restorePersistedState, getPersistedState } from './persist'
import { isSafeStartPage } from './safeLinks'

declare module './events' {
  interface AppEvents {
    /** Code didn't come that a tap needs. */
    codeLoadFailed: undefined
  }
}

/**
 * The navigation stack. Each entry of the browser's history holds the whole stack in its `state`,
 * and `apply` makes the living pages follow it; push, replace, back, reload and typed addresses
 * all end there.
 */
type Entry = readonly [id: string, url: string]

export type PageEvent = 'show' | 'hide' | 'pullDown' | 'reachBottom' | 'scroll' | 'refetch' | 'beforeSubmit'

export interface Page {
  readonly id: string
  /** Tells apart what was drawn for one entry of the history: the page, and the failure that stood there before. */
  readonly renderKey: number
  readonly url: string
  /** The browser has opened the page by a link or a typed URL, not the app itself. Anybody can make such a link. */
  readonly isOpenedByUrl: boolean
  readonly path: PagePath
  readonly query: Query
  readonly settings: WindowSettings & typeof windowDefaults
  component: Component
  /** The title on the bar; a page may change it with `useSetTitle`. */
  title: string
  scrollTop: number
  /** Drawn at least once, so that it can be told that it is shown. */
  ready: boolean
  readonly hooks: Map<PageEvent, Set<(value: never) => unknown>>
  /** Which fields of a long form its user has filled in and not sent yet. The page's frame lets that last. */
  readonly unsentFields: Record<string, boolean>
}

export const stack = shallowReactive({
  /** Every page that lives, in the order it was made: moving one in the document resets its scroll. */
  alive: [] as Page[],
  top: undefined as Page | undefined,
  depth: 0,
  /** Navigations that were asked for and haven't ended: what shows isn't what shows next. */
  pendingNavigations: 0,
  /** The next page is taking its time. */
  isNavigationSlow: false,
})

/** The list of all pages weighs more than the home tab, so it comes in a file of its own, fetched once the app stands. */
let pageList: typeof import('./pageFiles') | undefined
/** Fetches what most pages draw with. */
let preloadSharedParts = () => {}
async function loadPageList() {
  // On its way before the page asks for it, but behind the list, without which no page can be asked for.
  if (!pageList) setTimeout(preloadSharedParts, 120)
  return (pageList ??= await import('./pageFiles'))
}

/** The tabs, which open before that list is there. */
const tabFiles = import.meta.glob<{ default: Component }>([
  '/src/pages/tabBar/{index/index,information/information,my/my}.vue',
  '/src/pages/third_goods/cart/cart.vue',
])

/** Browsers keep 50 entries of history; beyond that there is no way back to the first. */
const maxDepth = 40
let nextId = Date.now()
let nextRenderKey = 0

/** The stack that the living pages follow now. */
let currentEntries: Entry[] = []
/** How long the browser's history was then. Links followed within an outside page add to it. */
let historyLength = 0

export const getHistoryEntries = (): Entry[] => (history.state as { stack?: Entry[] } | null)?.stack ?? []

/** The pages that were open when the phone closed the app; `startNavigation` finds them as after a reload. */
export function restoreHistory(entries: Entry[]) {
  for (const at of entries.keys()) {
    history[at ? 'pushState' : 'replaceState']({ stack: entries.slice(0, at + 1) }, '', `#${entries[at]![1]}`)
  }
}

/** The id of a page that the browser has opened by its URL begins with this mark, since ids outlast a reload. */
const openedByUrlMark = 'url:'

/** A tab is made once and has no query. */
function createEntry(url: string, isOpenedByUrl = false): Entry {
  const { path } = parseUrl(url)
  if (isTab(path)) return [`tab:${path}`, `/${path}`]
  return [`${isOpenedByUrl ? openedByUrlMark : ''}${nextId++}`, url]
}

/** The page on top, read aside from Vue: what loads within an effect would run again at each change of page. */
export const getTopPage = () => toRaw(stack).top

export const isLoginPage = (page?: Page) => Boolean(page?.path?.startsWith('pages/login/'))

/**
 * Whether the user is still where he was, to be asked after an awaited answer:
 *
 *     const here = createPageCheck()
 *     await api.user.login(…)
 *     if (here()) back()
 */
export function createPageCheck() {
  const id = getTopPage()?.id
  // Compares ids, since going back and forward makes the page anew. While the next page still loads, `current` names it
  // already: its user has left this one.
  return () => getTopPage()?.id === id && (currentEntries.at(-1)?.[0] ?? id) === id
}

export async function emitPageEvent(page: Page | undefined, event: PageEvent, value?: unknown) {
  await Promise.all([...(page?.hooks.get(event) ?? [])].map((hook) => hook(value as never)))
}

/** Tells the page on top, when the app itself comes to the front or leaves it. */
export const emitToTopPage = (event: 'show' | 'hide') => void emitPageEvent(stack.top, event, 'app')

let refetching: Promise<void> = Promise.resolve()
/** The page on top asks anew for what it shows, since nobody knows what came of a deed. */
export const refetchTopPage = () => void (refetching = emitPageEvent(stack.top, 'refetch'))
/** Waits until that is there, or got lost. */
export const waitForRefetch = () => refetching.catch(() => {})

/**
 * Waits for what a deed needs, and says whether it goes on: not without an answer, of which the user is told, nor for
 * whoever has left the page meanwhile.
 *
 *     if (!(await goesOn(waitForUser()))) return
 */
export async function ensureLoaded(...needed: Promise<unknown>[]) {
  const isStillHere = createPageCheck()
  try {
    await withLoading(Promise.all(needed))
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    if (isStillHere()) toastNoResponse(error)
    return false
  }
  return isStillHere()
}

/**
 * The same for all that the page on top shows. What it didn't get is asked for again, and what the deed needs `besides` is
 * waited for, too. `submit` and `createPayHandler` call it; so does who opens a page with what he knows:
 *
 *     if (await pageKnown()) await push('pages/…', { price: goods.data?.price })
 */
export const ensurePageLoaded = (...besides: Promise<unknown>[]) =>
  ensureLoaded(emitPageEvent(stack.top, 'beforeSubmit'), ...besides)

// ---- one navigation after the other ----

/** Nothing navigates before the first page stands: a notice that has started the app opens above what comes back. */
let markStarted = () => {}
const started = new Promise<void>((resolve) => (markStarted = resolve))
let queue: Promise<unknown> = started
const runningNavigations = new Set<string>()

/** A second tap on the same thing while the first is under way opens nothing twice. */
function enqueueNavigation(name: string | undefined, job: () => Promise<boolean>): Promise<boolean> {
  if (name && runningNavigations.has(name)) return Promise.resolve(false)
  if (name) runningNavigations.add(name)
  stack.pendingNavigations++
  const run = queue.then(job).finally(() => {
    stack.pendingNavigations--
    if (name) runningNavigations.delete(name)
  })
  queue = run.catch(() => {})
  return run
}

let finishHistoryMove: (() => void) | undefined

/** The browser answers `go` with an event some time later, or never. */
function moveInHistory(delta: number) {
  return new Promise<void>((resolve) => {
    const timer = setTimeout(() => finishHistoryMove?.(), 500)
    finishHistoryMove = () => {
      clearTimeout(timer)
      finishHistoryMove = undefined
      resolve()
    }
    history.go(delta)
  })
}

const moveBackInHistory = (pages: number) => moveInHistory(historyLength - history.length - pages)

// ---- making the living pages follow the stack ----

/**
 * Pages whose code didn't come; an empty name stands for all else that taps have fetched in vain. Old browsers never fetch a
 * file again that was lost once, and after an update it has another name: then only a fresh start helps, which keeps all pages.
 */
const failedLoads = new Set<string>()
const isServerReachable = () =>
  // eslint-disable-next-line no-restricted-globals -- asks no server of the app's, only whether it could start anew
  fetch(location.pathname, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** Says that code didn't come which a tap needs; the second time the app starts anew, if it can. */
export async function reportCodeLoadError(page = '') {
  $emit('codeLoadFailed', undefined)
  if (failedLoads.has(page) && (await isServerReachable())) location.reload()
  else toast('网络不太好，请稍后再试')
  failedLoads.add(page)
}

/** Nothing if there is no such page. Says why the network brought nothing, unless the page itself does. */
async function loadPage(path: string, quiet = false): Promise<Component | undefined> {
  const name = `/src/${path}.vue`
  try {
    const file = tabFiles[name] ?? (await loadPageList()).pageFiles[name]
    return file && markRaw((await file()).default)
  } catch (error) {
    console.warn(error)
    if (quiet) failedLoads.add(path)
    else await reportCodeLoadError(path)
    return undefined
  }
}

function makePage([id, url]: Entry, component: Component, typed: Page['unsentFields'] = {}): Page {
  const { path, query } = parseUrl(url)
  const { window: own } = component as ComponentCustomOptions
  const settings = shallowReactive({ ...windowDefaults, ...pageList?.findPageSettings(path), ...own })
  return shallowReactive({
    id,
    renderKey: nextRenderKey++,
    url,
    isOpenedByUrl: id.startsWith(openedByUrlMark),
    path: path as PagePath,
    query,
    settings,
    component,
    title: settings.title,
    scrollTop: 0,
    ready: false,
    hooks: new Map(),
    unsentFields: typed,
  })
}

let spinnerTimer: ReturnType<typeof setTimeout>
/** A sign shows that a tap has counted, unless what it opens comes at once. */
async function withDelayedSpinner<Result>(coming: Promise<Result>) {
  // The timer of an earlier page still runs if the user has gone back before that page came.
  clearTimeout(spinnerTimer)
  spinnerTimer = setTimeout(() => (stack.isNavigationSlow = true), 500)
  try {
    return await coming
  } finally {
    clearTimeout(spinnerTimer)
    stack.isNavigationSlow = false
  }
}

async function syncPages(entries: Entry[], component?: Component) {
  currentEntries = entries
  historyLength = history.length
  const [id, url] = entries.at(-1)!
  const before = stack.top
  if (before?.id === id) return
  if (before) {
    signalPageLeave()
    refetching = Promise.resolve()
    void emitPageEvent(before, 'hide')
  }
  let page = stack.alive.find((living) => living.id === id)
  const shownBefore = page?.ready
  if (!page) {
    page = makePage(
      [id, url],
      component ?? (await withDelayedSpinner(loadPage(parseUrl(url).path, true))) ?? markRaw(LoadFailed),
    )
    // The user has gone elsewhere before the page came.
    if (currentEntries !== entries) return
    stack.alive = [...stack.alive, page]
  }
  stack.alive = stack.alive.filter((living) => isTab(living.path) || entries.some(([open]) => open === living.id))
  stack.top = page
  stack.depth = entries.length
  // From one tab to the next people go as quickly as they like.
  if (before && !(isTab(before.path) && isTab(page.path))) blockTaps()
  await nextTick()
  markStarted()
  // Only pages that were there before: a new one gets its first 'show' from its frame, once it has been drawn.
  // 'app' lets the page keep what its user had chosen there, also when he comes back from the login.
  if (shownBefore) void emitPageEvent(page, 'show', isLoginPage(before) ? 'app' : undefined)
}

/** Any site may lead here, also by changing the address of a window that it has opened. Tabs do no harm. */
const blockTapsOnArrival = () => stack.top && !isTab(stack.top.path) && blockTapsFromOtherSite()

async function writeHistory(how: 'pushState' | 'replaceState', next: Entry[], component?: Component) {
  history[how]({ stack: next }, '', `#${next.at(-1)![1]}`)
  await syncPages(next, component)
  return true
}

// ---- what pages call ----

const normalizeUrl = (url: string) => `/${url.replace(/^[#/]+/, '')}`

/**
 * Whoever goes back or opens something else no longer wants what he had opened before: its code may come late, and would
 * cover the wrong page.
 */
let resolveCancelled = () => {}
let openingCancelled: Promise<undefined>
function cancelOpening() {
  resolveCancelled()
  openingCancelled = new Promise((resolve) => (resolveCancelled = () => resolve(undefined)))
}
cancelOpening()

/** One tap may open several pages, one above the other; those of an earlier tap are called off by the next. */
let tapCount = 0
let openingTap = 0

/** Loads the page that a text names, and hands it on. */
function openUrl(
  how: string,
  text: string,
  opensTabs: boolean,
  show: (entry: Entry, component: Component) => Promise<boolean>,
) {
  const url = normalizeUrl(text)
  const name = `${how} ${url}`
  if (openingTap !== tapCount && !runningNavigations.has(name)) {
    openingTap = tapCount
    cancelOpening()
  }
  const off = openingCancelled
  return enqueueNavigation(name, async () => {
    const { path } = parseUrl(url)
    const component =
      opensTabs || !isTab(path) ? await withDelayedSpinner(Promise.race([off, loadPage(path)])) : undefined
    return component ? show(createEntry(url), component) : false
  })
}

/** Opens an address that came as text; nothing happens when it names no ordinary page. */
export const pushUrl = (text: string) =>
  openUrl('push', text, false, (entry, component) =>
    currentEntries.length >= maxDepth
      ? writeHistory('replaceState', [...currentEntries.slice(0, -1), entry], component)
      : writeHistory('pushState', [...currentEntries, entry], component),
  )

export const replaceUrl = (text: string) =>
  openUrl('replace', text, false, (entry, component) =>
    writeHistory('replaceState', [...currentEntries.slice(0, -1), entry], component),
  )

/** Closes all pages and opens this one, a tab or not. */
export const relaunchUrl = (text: string) =>
  openUrl('relaunch', text, true, async (entry, component) => {
    const above = currentEntries.length - 1
    if (above > 0) await moveBackInHistory(above)
    return writeHistory('replaceState', [entry], component)
  })

/** Opens a page above this one: `push('pages/index/newsDetail', { id })`. False when it didn't open. */
export const push = (path: PagePath, query?: QueryValues) => pushUrl(pageUrl(path, query))
/** Opens a page in the place of this one. */
export const replace = (path: PagePath, query?: QueryValues) => replaceUrl(pageUrl(path, query))
export const relaunch = (path: PagePath, query?: QueryValues) => relaunchUrl(pageUrl(path, query))
/** Shows one of the four tabs and closes every page above them. */
export const switchTab = (path: TabPath) => (isTab(path) ? relaunchUrl(pageUrl(path)) : Promise.resolve(false))

/** Goes back; from a page that was opened by its address, to the home tab. */
export function back(pages = 1) {
  cancelOpening()
  // A second tap on the arrow closes nothing more, but a page that one has come back to may send one further back.
  return enqueueNavigation(`back from ${stack.top?.id}`, async () => {
    const above = currentEntries.length - 1
    if (above < 1) return isTab(stack.top?.path ?? '') ? false : openHomePage()
    const below = currentEntries.slice(0, -Math.min(pages, above))
    await moveBackInHistory(currentEntries.length - below.length)
    // Who went back within an outside page has come too far.
    if (getHistoryEntries().length !== below.length) return writeHistory('pushState', below)
    await syncPages(getHistoryEntries())
    return true
  })
}

/** Goes back to the page with this address, with all that was typed there; false when it doesn't lie below. */
export async function backTo(url: string) {
  const at = currentEntries.slice(0, -1).findLastIndex(([, below]) => below === normalizeUrl(url))
  return at >= 0 && back(currentEntries.length - 1 - at)
}

async function openHomePage() {
  const component = await loadPage(homePage)
  return component ? writeHistory('replaceState', [createEntry(`/${homePage}`)], component) : false
}

/** What one user has typed on the pages below is no business of the next: they are made anew when they come up. */
export function discardHiddenPages() {
  restorePersistedState({})
  stack.alive = stack.alive.filter((page) => page === stack.top)
}

/** Tabs outlive a sign-out. What they showed one user is no business of the next, so they are made anew when shown. */
export function discardTabs() {
  // The home tab shows nothing of his own, and greets only once.
  stack.alive = stack.alive.filter((page) => page === stack.top || !isTab(page.path) || page.path === homePage)
}

/** Draws a page anew, from this component. */
function recreatePage(page: Page, component: Component) {
  const next = makePage([page.id, page.url], component, page.unsentFields)
  stack.alive = stack.alive.map((living) => (living === page ? next : living))
  if (stack.top === page) stack.top = next
}

/** Puts a way to try again in the place of a page that can't be drawn. */
export const showLoadFailed = (page: Page) => recreatePage(page, markRaw(LoadFailed))

/** Loads the top page anew after its code could not be loaded, or it could not be drawn. */
export async function retryTopPage() {
  const failed = stack.top
  const component = failed && (await loadPage(failed.path))
  if (component && stack.top === failed) recreatePage(failed, component)
}

// ---- the browser's own buttons and typed addresses ----

/** Whether an address leads to a page. Without the list the page itself says that it can't be loaded, and offers to try again. */
const canOpenPath = async (path: string, url: string) =>
  isTab(path) ||
  (path !== '' &&
    isSafeStartPage(url) &&
    loadPageList().then(
      ({ isPage }) => isPage(path),
      () => true,
    ))

/** How many of the open pages the browser has just left behind. */
function countPagesLeft() {
  const below = getHistoryEntries()
  const isBelow = below.length > 0 && below.every(([id], at) => id === currentEntries[at]?.[0])
  return isBelow ? currentEntries.length - below.length : 0
}

/** Under this name `Page.typed` lasts. */
export const getUnsentFieldsKey = (id: string) => `${id} typed`
/** Known even of a page that has come back and isn't drawn yet. */
const hasUnsentForm = ([id]: Entry) =>
  Object.values(getPersistedState()[getUnsentFieldsKey(id)] ?? {}).filter(([filled]) => filled).length >= 3
const askToLeave = () =>
  showConfirm({ content: '填好的内容还没有提交，要离开吗？', confirmText: '离开', cancelText: '继续填写' })

/** Who has filled in much of a long form and not sent it is asked before he leaves. */
export const confirmLeave = async () => !currentEntries.slice(-1).some(hasUnsentForm) || askToLeave()

/** The same for all pages that a tab closes. */
export async function confirmLeaveForTab() {
  // The notice that has started the app may be faster than the form that comes back.
  await started
  if (!currentEntries.some(hasUnsentForm)) return true
  // Outside pages would cover the question.
  while (stack.top?.settings.skipOnRestore && (await back()));
  return askToLeave()
}

function onPopState() {
  if (finishHistoryMove) return finishHistoryMove()
  // The first page's code may never come.
  markStarted()
  cancelOpening()
  const pages = countPagesLeft()
  const covered = pages > 0 && activeOverlays.size > 0
  if (covered || (pages && currentEntries.slice(-1).some(hasUnsentForm))) {
    // The browser has gone back already, and the page is still there. That comes first: some pop-ups close by going back.
    void enqueueNavigation(undefined, () => moveInHistory(pages).then(() => true))
    if (covered) closeTopOverlay()
    else void confirmLeave().then((leaves) => leaves && back(pages))
    return
  }
  // Read at once: a page that is just opening may write its own address over a typed one.
  const typed = getHistoryEntries().length ? undefined : normalizeUrl(location.hash)
  void enqueueNavigation(undefined, async () => {
    if (!typed) {
      await syncPages(getHistoryEntries())
      return true
    }
    // A typed address or an ordinary link comes on top of the pages that are open.
    const { path } = parseUrl(typed)
    if (!(await canOpenPath(path, typed))) {
      await moveInHistory(-1)
      return false
    }
    await writeHistory('replaceState', [
      ...(isTab(path) ? [] : currentEntries.slice(0, maxDepth - 1)),
      createEntry(typed, true),
    ])
    blockTapsOnArrival()
    return true
  })
}

/** Fetches the code of the page that the address names, while something else is waited for. */
export function preloadFirstPage(parts: () => void) {
  preloadSharedParts = parts
  const { path } = parseUrl(location.hash)
  if (path && !isTab(path)) void loadPage(path, true)
}

/** Starts with the pages of a reload, a typed address, or the home tab. */
export function startNavigation(isNative: boolean) {
  addEventListener('popstate', onPopState)
  // The browser has kept the whole page while another one was shown.
  addEventListener('pageshow', ({ persisted }) => persisted && blockTapsOnArrival())
  // Another site's tab can close itself on the first of two quick clicks, and the second click then hits this tab. No other
  // site covers the packed app, whose users often come back from the camera or from WeChat.
  if (!isNative) document.addEventListener('visibilitychange', () => !document.hidden && blockTapsOnArrival())
  addEventListener('click', () => tapCount++, true)
  return Promise.race([openFirstPage().then(blockTapsOnArrival), started])
}

async function openFirstPage() {
  if (getHistoryEntries().length) return syncPages(getHistoryEntries())
  const { path } = parseUrl(location.hash)
  await writeHistory('replaceState', [
    createEntry((await canOpenPath(path, location.hash)) ? normalizeUrl(location.hash) : `/${homePage}`, true),
  ])
}
