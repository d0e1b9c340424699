import { markRaw, nextTick, shallowReactive, toRaw, type Component, type ComponentCustomOptions } from 'vue'
import type { PagePath } from './pages'
import { homePage, isTab, windowDefaults, type TabPath, type WindowSettings } from './window'
import { showConfirm, toast } from '@/common/feedback'
import { closeTopOverlay, signalPageLeave, blockTapsFromOtherSite, blockTaps, activeOverlays } from '@/common/overlays'
import { AbortedError, toastIfNoResponse } from '@/common/errors'
import { withLoading } from '@/common/withLoading'
import { pageUrl, parseUrl, type Query, type QueryValues } from './pageUrl'
import { $emit } from './events'
import LoadFailed from './LoadFailed.vue'
import { restorePersistedState, getPersistedState } from './persist'
import { isSafeStartPage } from './safeLinks'

declare module './events' {
  interface AppEvents {
    /** Code that was needed after a tap has failed to load. */
    codeLoadFailed: undefined
  }
}

/**
 * An open page in the navigation stack. Each entry of the browser's history stores the whole stack in its
 * `state`. After every navigation, including a reload or a typed URL, `syncPages` creates and removes
 * pages until they match that stack.
 */
type Entry = readonly [id: string, url: string]

export type PageEvent = 'show' | 'hide' | 'pullDown' | 'reachBottom' | 'scroll' | 'refetch' | 'beforeSubmit'

export interface Page {
  readonly id: string
  /** Changes whenever the page is recreated, for example after its code failed to load. The `id` stays the same. */
  readonly renderKey: number
  readonly url: string
  /** Whether the page was opened by a link or a typed URL instead of the app itself. Anybody can create such a link. */
  readonly isOpenedByUrl: boolean
  readonly path: PagePath
  readonly query: Query
  readonly settings: WindowSettings & typeof windowDefaults
  component: Component
  /** Text in the title bar. Pages change it with `useSetTitle`. */
  title: string
  scrollTop: number
  /** Whether the page has been rendered at least once, so that it can receive 'show' events. */
  ready: boolean
  readonly hooks: Map<PageEvent, Set<(value: never) => unknown>>
  /** Whether each field of a long form contains unsent input, keyed by field name. */
  readonly unsentFields: Record<string, boolean>
}

export const stack = shallowReactive({
  /**
   * All existing pages in the order of their creation. Don't reorder them: moving a page in the DOM resets its scroll.
   */
  alive: [] as Page[],
  top: undefined as Page | undefined,
  /** Number of navigations that have been requested and haven't finished yet. */
  pendingNavigations: 0,
  /** The next page takes so long to load that the app shows a spinner. */
  isNavigationSlow: false,
})

/**
 * The list of all pages is larger than the home tab's code, so it has its own file, which
 * loads after the app has started.
 */
let pageList: typeof import('./pageFiles') | undefined
/** Loads the code that most pages share. */
let preloadSharedParts = () => {}
async function loadPageList() {
  // Load the shared code early as well. The short delay lets the page list go first, because
  // no page can load without it.
  if (!pageList) setTimeout(preloadSharedParts, 120)
  return (pageList ??= await import('./pageFiles'))
}

/** The tabs, which must open before the list of all pages has loaded. */
const tabFiles = import.meta.glob<{ default: Component }>([
  '/src/pages/tabBar/{index/index,information/information,my/my}.vue',
  '/src/pages/third_goods/cart/cart.vue',
])

/** Browsers keep only 50 history entries. With more open pages, the user couldn't go back to the first one. */
const maxDepth = 40
let nextId = Date.now()
let nextRenderKey = 0

/** The open pages from bottom to top. The last one may still be loading. */
let currentEntries: Entry[] = []
/**
 * Length of the browser's history after the last navigation. Links that the user follows in
 * an embedded website add to it.
 */
let historyLength = 0

export const getPageStack = (): Entry[] => (history.state as { stack?: Entry[] } | null)?.stack ?? []

function saveHistoryEntries(method: 'pushState' | 'replaceState', entries: Entry[]) {
  const [, url] = entries.at(-1)!
  history[method]({ stack: entries }, '', `#${url}`)
}

/**
 * Restores the pages that were open when the phone closed the app. Writes them into the browser's history,
 * as if the app had been reloaded.
 */
export function restoreHistory(entries: Entry[]) {
  entries.forEach((_, index) => {
    saveHistoryEntries(index === 0 ? 'replaceState' : 'pushState', entries.slice(0, index + 1))
  })
}

/**
 * Marks the id of a page that the browser has opened by its URL. The mark is part of the id
 * so that it survives a reload.
 */
const openedByUrlMark = 'url:'

function createStackEntry(url: string, isOpenedByUrl = false): Entry {
  const { path } = parseUrl(url)
  // A tab is created only once and takes no query, so its path is enough to identify it.
  if (isTab(path)) return [`tab:${path}`, `/${path}`]
  const id = String(nextId++)
  return [isOpenedByUrl ? openedByUrlMark + id : id, url]
}

/**
 * Returns the top page without making it a dependency of the current Vue effect. Otherwise an effect that loads data
 * would run again whenever the user opens another page.
 */
export const getTopPage = () => toRaw(stack).top

export const isLoginPage = (page?: Page) => Boolean(page?.path?.startsWith('pages/login/'))

/**
 * Returns a function that tells whether the user is still on the current page. Call that function after an `await`:
 *
 *     const isStillHere = createPageCheck()
 *     await api.user.login(…)
 *     if (isStillHere()) back()
 */
export function createPageCheck() {
  const startId = getTopPage()?.id
  return function isStillHere() {
    // Compare ids, because a page is recreated when the user goes back and forward again.
    if (getTopPage()?.id !== startId) return false
    // While the next page is still loading, the stack already contains it. The user has then left this page.
    const nextEntry = currentEntries.at(-1)
    return !nextEntry || nextEntry[0] === startId
  }
}

/** Calls all hooks that a page has registered for an event, and waits until they are done. */
export async function emitPageEvent(page: Page | undefined, event: PageEvent, value?: unknown) {
  const hooks = [...(page?.hooks.get(event) ?? [])]
  await Promise.all(hooks.map((hook) => hook(value as never)))
}

/** Tells the top page that the whole app has come to the front or gone to the background. */
export const emitToTopPage = (event: 'show' | 'hide') => void emitPageEvent(stack.top, event, 'app')

let refetching: Promise<void> = Promise.resolve()
/** Makes the top page load its data again, for example when nobody knows whether an action has succeeded. */
export function refetchTopPage() {
  refetching = emitPageEvent(stack.top, 'refetch')
}
/** Waits until the top page has loaded its data again, or has failed to. */
export const waitForRefetch = () => refetching.catch(() => {})

/**
 * Waits for data that an action needs. Returns false if the action must stop, because the data didn't arrive or the
 * user has left the page. The user is told about missing data.
 *
 *     if (!(await ensureLoaded(waitForUser()))) return
 */
export async function ensureLoaded(...needed: Promise<unknown>[]) {
  const isStillHere = createPageCheck()
  try {
    await withLoading(Promise.all(needed))
  } catch (error) {
    if (!(error instanceof AbortedError)) throw error
    if (isStillHere()) toastIfNoResponse(error)
    return false
  }
  return isStillHere()
}

/**
 * Waits for all data of the top page, and loads missing data again. Returns false if the action that needs the data
 * must stop. `submit` and `createPayHandler` call this. Call it yourself before passing loaded data on to another page:
 *
 *     if (await ensurePageLoaded()) await push('pages/…', { price: product.data?.price })
 */
export function ensurePageLoaded(...otherData: Promise<unknown>[]) {
  return ensureLoaded(emitPageEvent(stack.top, 'beforeSubmit'), ...otherData)
}

// ---- navigation queue ----

/**
 * All navigation waits for the first page, so that a notification that has started the app opens its
 * page above the restored pages.
 */
let markStarted = () => {}
const started = new Promise<void>((resolve) => (markStarted = resolve))
let queue: Promise<unknown> = started
const runningNavigations = new Set<string>()

/**
 * Runs navigations one after another. Returns false without navigating if a navigation with the same name is still
 * running, so that a double tap opens a page only once.
 */
function enqueueNavigation(navigate: () => Promise<boolean>, name?: string): Promise<boolean> {
  if (name && runningNavigations.has(name)) return Promise.resolve(false)
  if (name) runningNavigations.add(name)
  stack.pendingNavigations++
  const navigation = queue.then(navigate).finally(() => {
    stack.pendingNavigations--
    if (name) runningNavigations.delete(name)
  })
  queue = navigation.catch(() => {})
  return navigation
}

let finishHistoryMove: (() => void) | undefined

/**
 * Moves in the browser's history. The browser reports the end of the move with an event, but
 * not if it can't move that far.
 */
function moveInBrowserHistory(delta: number) {
  return new Promise<void>((resolve) => {
    const timeout = setTimeout(() => finishHistoryMove?.(), 500)
    finishHistoryMove = () => {
      clearTimeout(timeout)
      finishHistoryMove = undefined
      resolve()
    }
    history.go(delta)
  })
}

/** Goes back by a number of pages. Also skips the history entries that an embedded website has added. */
function moveBackInBrowserHistory(pageCount: number) {
  const addedEntries = history.length - historyLength
  return moveInBrowserHistory(-pageCount - addedEntries)
}

// ---- loading and syncing pages ----

/**
 * Pages whose code has failed to load. An empty string stands for any other code that a tap needed. Old
 * browsers never request a file again after one failure, and an update renames the files. Only restarting the
 * app helps then, which keeps all pages.
 */
const failedLoads = new Set<string>()

/** Returns whether the app itself can be loaded from its server, so that a restart would work. */
async function isServerReachable() {
  try {
    // eslint-disable-next-line no-restricted-globals -- loads the app itself, not data from its server
    const response = await fetch(location.pathname, { cache: 'no-store' })
    return response.ok
  } catch {
    return false
  }
}

/**
 * Tells the user that code needed by a tap has failed to load. If the same code has failed before, the app restarts
 * instead, provided that its server is reachable.
 */
export async function reportCodeLoadError(page = '') {
  $emit('codeLoadFailed', undefined)
  if (failedLoads.has(page) && (await isServerReachable())) location.reload()
  else toast('网络不太好，请稍后再试')
  failedLoads.add(page)
}

/**
 * Loads the code of a page. Returns undefined if there is no such page or its code fails to load. The user is told
 * about the failure unless `showError` is false.
 */
async function loadPageComponent(path: string, { showError = true } = {}): Promise<Component | undefined> {
  const fileName = `/src/${path}.vue`
  try {
    const loadFile = tabFiles[fileName] ?? (await loadPageList()).pageFiles[fileName]
    return loadFile && markRaw((await loadFile()).default)
  } catch (error) {
    console.warn(error)
    if (showError) await reportCodeLoadError(path)
    else failedLoads.add(path)
    return undefined
  }
}

function createPage([id, url]: Entry, component: Component, unsentFields: Page['unsentFields'] = {}): Page {
  const { path, query } = parseUrl(url)
  const { window: ownSettings } = component as ComponentCustomOptions
  const settings = shallowReactive({ ...windowDefaults, ...pageList?.findPageSettings(path), ...ownSettings })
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
    unsentFields,
  })
}

let spinnerTimer: ReturnType<typeof setTimeout>
/** Shows a spinner if a page takes more than half a second to load, so that the user sees that the tap has worked. */
async function withDelayedSpinner<Result>(loading: Promise<Result>) {
  // If the user has gone back while another page was loading, that page's timer is still running.
  clearTimeout(spinnerTimer)
  spinnerTimer = setTimeout(() => (stack.isNavigationSlow = true), 500)
  try {
    return await loading
  } finally {
    clearTimeout(spinnerTimer)
    stack.isNavigationSlow = false
  }
}

/**
 * Shows the last page of `entries` and removes all pages that are no longer open. Loads the page's code if necessary.
 */
async function syncPages(entries: Entry[], component?: Component) {
  currentEntries = entries
  historyLength = history.length
  const [id, url] = entries.at(-1)!
  const previousPage = stack.top
  if (previousPage?.id === id) return
  if (previousPage) {
    signalPageLeave()
    refetching = Promise.resolve()
    void emitPageEvent(previousPage, 'hide')
  }

  let page = stack.alive.find((alivePage) => alivePage.id === id)
  const wasShownBefore = page?.ready
  if (!page) {
    const { path } = parseUrl(url)
    const pageComponent =
      component ?? (await withDelayedSpinner(loadPageComponent(path, { showError: false }))) ?? markRaw(LoadFailed)
    // The user has opened another page while this one was loading.
    if (currentEntries !== entries) return
    page = createPage([id, url], pageComponent)
    stack.alive = [...stack.alive, page]
  }
  const isOpen = (alivePage: Page) => entries.some(([openId]) => openId === alivePage.id)
  stack.alive = stack.alive.filter((alivePage) => isTab(alivePage.path) || isOpen(alivePage))
  stack.top = page

  // Users may switch between tabs as quickly as they like.
  const isTabSwitch = previousPage && isTab(previousPage.path) && isTab(page.path)
  if (previousPage && !isTabSwitch) blockTaps()
  await nextTick()
  markStarted()
  // `PageFrame` sends the first 'show' event to a new page once it has been rendered.
  // After a login, 'app' tells the page to keep what the user had chosen or opened there.
  if (wasShownBefore) void emitPageEvent(page, 'show', isLoginPage(previousPage) ? 'app' : undefined)
}

/**
 * Ignores taps for a moment after a link or another browser tab has led to the app. Any website can open a page of
 * the app, and the user's next quick tap may have been meant for that website. The app's four main pages don't need
 * this, because taps do no harm there.
 */
function blockTapsOnArrival() {
  if (stack.top && !isTab(stack.top.path)) blockTapsFromOtherSite()
}

async function updateHistoryAndPages(method: 'pushState' | 'replaceState', entries: Entry[], component?: Component) {
  saveHistoryEntries(method, entries)
  await syncPages(entries, component)
  return true
}

function replaceTopEntry(entry: Entry, component: Component) {
  const entriesBelow = currentEntries.slice(0, -1)
  return updateHistoryAndPages('replaceState', [...entriesBelow, entry], component)
}

// ---- opening and closing pages ----

/** Makes a URL begin with exactly one slash: `#/pages/login/login` becomes `/pages/login/login`. */
const normalizePageUrl = (url: string) => `/${url.replace(/^[#/]+/, '')}`

let resolveCancelled = () => {}
let openingCancelled: Promise<undefined>
/**
 * Cancels the opening of pages that are still loading. If the user goes back or taps something else meanwhile, these
 * pages would otherwise appear late and cover the wrong page.
 */
function cancelOpening() {
  resolveCancelled()
  openingCancelled = new Promise((resolve) => (resolveCancelled = () => resolve(undefined)))
}
cancelOpening()

/**
 * Counts taps to tell which pages were opened by the same tap. Those can open on top of each other, but the next tap
 * cancels all that are still loading.
 */
let tapCount = 0
let openingTap = 0

/** Loads a page and passes it to `show`. Returns false if the page can't be opened or the user has cancelled it. */
function openPageUrl(
  action: 'push' | 'replace' | 'relaunch',
  target: string,
  show: (entry: Entry, component: Component) => Promise<boolean>,
  { canOpenTabs = false } = {},
) {
  const url = normalizePageUrl(target)
  const name = `${action} ${url}`
  const isNewTap = openingTap !== tapCount
  if (isNewTap && !runningNavigations.has(name)) {
    openingTap = tapCount
    cancelOpening()
  }
  // A later tap replaces `openingCancelled`, so keep the promise that belongs to this page.
  const cancelled = openingCancelled
  return enqueueNavigation(async () => {
    const { path } = parseUrl(url)
    if (isTab(path) && !canOpenTabs) return false
    const component = await withDelayedSpinner(Promise.race([cancelled, loadPageComponent(path)]))
    return component ? show(createStackEntry(url), component) : false
  }, name)
}

/**
 * Opens a page above the current one by its URL, which may come from a menu or a code. Returns false if it didn't open.
 */
export function pushUrl(url: string) {
  return openPageUrl('push', url, (entry, component) => {
    if (currentEntries.length >= maxDepth) return replaceTopEntry(entry, component)
    return updateHistoryAndPages('pushState', [...currentEntries, entry], component)
  })
}

export const replaceUrl = (url: string) => openPageUrl('replace', url, replaceTopEntry)

/** Closes all pages and opens the one with this URL, which may be a tab. */
export function relaunchUrl(url: string) {
  async function showAlone(entry: Entry, component: Component) {
    const pagesAbove = currentEntries.length - 1
    if (pagesAbove > 0) await moveBackInBrowserHistory(pagesAbove)
    return updateHistoryAndPages('replaceState', [entry], component)
  }
  return openPageUrl('relaunch', url, showAlone, { canOpenTabs: true })
}

/** Opens a page above the current one: `push('pages/index/newsDetail', { id })`. Returns false if it didn't open. */
export const push = (path: PagePath, query?: QueryValues) => pushUrl(pageUrl(path, query))
/** Opens a page in place of the current one. */
export const replace = (path: PagePath, query?: QueryValues) => replaceUrl(pageUrl(path, query))
/** Closes all pages and opens this one. */
export const relaunch = (path: PagePath, query?: QueryValues) => relaunchUrl(pageUrl(path, query))
/** Shows one of the four tabs and closes all pages above it. */
export const switchTab = (path: TabPath) => (isTab(path) ? relaunchUrl(pageUrl(path)) : Promise.resolve(false))

/** Goes back by a number of pages. Opens the home tab if there is no page below. */
export function back(pageCount = 1) {
  cancelOpening()
  // With this name, a second tap on the back arrow is ignored. The name contains the page's id, so that the page below
  // can still go back further by itself.
  const name = `back from ${stack.top?.id}`
  return enqueueNavigation(async () => {
    const pagesBelow = currentEntries.length - 1
    if (pagesBelow < 1) return isTab(stack.top?.path ?? '') ? false : openHomePage()
    const remainingEntries = currentEntries.slice(0, -Math.min(pageCount, pagesBelow))
    await moveBackInBrowserHistory(currentEntries.length - remainingEntries.length)
    // If the user had already gone back within an embedded website, the browser has now gone too far.
    const hasGoneTooFar = getPageStack().length !== remainingEntries.length
    if (hasGoneTooFar) return updateHistoryAndPages('pushState', remainingEntries)
    await syncPages(getPageStack())
    return true
  }, name)
}

/** Goes back to the page with this URL, which keeps the user's input. Returns false if no page below has this URL. */
export async function backTo(url: string) {
  const index = currentEntries.slice(0, -1).findLastIndex(([, urlBelow]) => urlBelow === normalizePageUrl(url))
  if (index < 0) return false
  return back(currentEntries.length - 1 - index)
}

async function openHomePage() {
  const component = await loadPageComponent(homePage)
  if (!component) return false
  return updateHistoryAndPages('replaceState', [createStackEntry(`/${homePage}`)], component)
}

/**
 * Removes all covered pages and unsent input, so that the next user doesn't see them. The
 * pages are recreated when shown.
 */
export function discardHiddenPages() {
  restorePersistedState({})
  stack.alive = stack.alive.filter((page) => page === stack.top)
}

/** Removes the tabs after a logout, so that the next user doesn't see their content. They are recreated when shown. */
export function discardTabs() {
  // Keep the home tab. It shows nothing personal, and a new one would show the start advertisement again.
  const canKeep = ({ path }: Page) => !isTab(path) || path === homePage
  stack.alive = stack.alive.filter((page) => page === stack.top || canKeep(page))
}

/** Renders a page from scratch with another component. */
function recreatePage(page: Page, component: Component) {
  const newPage = createPage([page.id, page.url], component, page.unsentFields)
  stack.alive = stack.alive.map((alivePage) => (alivePage === page ? newPage : alivePage))
  if (stack.top === page) stack.top = newPage
}

/** Replaces a page that can't be rendered with an error message and a retry button. */
export const showLoadFailed = (page: Page) => recreatePage(page, markRaw(LoadFailed))

/** Loads the top page again after its code failed to load or the page couldn't be rendered. */
export async function retryTopPage() {
  const failedPage = stack.top
  if (!failedPage) return
  const component = await loadPageComponent(failedPage.path)
  if (component && stack.top === failedPage) recreatePage(failedPage, component)
}

// ---- the browser's back button and typed URLs ----

/** Whether a link or a typed URL may open a page. */
async function canOpenPath(path: string, url: string) {
  if (isTab(path)) return true
  if (!path || !isSafeStartPage(url)) return false
  try {
    const { isPage } = await loadPageList()
    return isPage(path)
  } catch {
    // Without the page list, try to open the page. It then shows that it couldn't be loaded, with a retry button.
    return true
  }
}

/** Returns by how many pages the user has just gone back with the browser's back button. */
function countPagesGoneBack() {
  const remainingEntries = getPageStack()
  const hasGoneBack =
    remainingEntries.length > 0 && remainingEntries.every(([id], index) => id === currentEntries[index]?.[0])
  return hasGoneBack ? currentEntries.length - remainingEntries.length : 0
}

/** Key under which a page's `unsentFields` are persisted. */
export const getUnsentFieldsKey = (id: string) => `${id} typed`

/** Ask before leaving a form in which the user has filled in at least this many fields. */
const minFilledFields = 3

/**
 * Whether the user has filled in much of a form on this page. Also works for a restored page that isn't rendered yet.
 */
function hasUnsentForm([id]: Entry) {
  const fields = getPersistedState()[getUnsentFieldsKey(id)] ?? {}
  const filledFields = Object.values(fields).filter(([isFilled]) => isFilled)
  return filledFields.length >= minFilledFields
}
const hasUnsentFormOnTop = () => currentEntries.slice(-1).some(hasUnsentForm)

function askBeforeLeaving() {
  return showConfirm({ content: '填好的内容还没有提交，要离开吗？', confirmText: '离开', cancelText: '继续填写' })
}

/**
 * Asks the user before leaving a page with a long form that is filled in but not sent. Returns false if the user stays.
 */
export async function confirmLeave() {
  if (!hasUnsentFormOnTop()) return true
  return askBeforeLeaving()
}

/** Like `confirmLeave`, but for all open pages, because opening a tab closes them. */
export async function confirmLeaveForTab() {
  // A notification that has started the app may open a tab before the unsent form has been restored.
  await started
  if (!currentEntries.some(hasUnsentForm)) return true
  // Close pages that show a website or the camera, because these would cover the question.
  while (stack.top?.settings.skipOnRestore) {
    if (!(await back())) break
  }
  return askBeforeLeaving()
}

/** Opens a typed URL or an ordinary link above the open pages. The browser has already added the URL to its history. */
async function openTypedUrl(url: string) {
  const { path } = parseUrl(url)
  if (!(await canOpenPath(path, url))) {
    await moveInBrowserHistory(-1)
    return false
  }
  const entriesBelow = isTab(path) ? [] : currentEntries.slice(0, maxDepth - 1)
  await updateHistoryAndPages('replaceState', [...entriesBelow, createStackEntry(url, true)])
  blockTapsOnArrival()
  return true
}

async function goBackIfConfirmed(pageCount: number) {
  if (await confirmLeave()) await back(pageCount)
}

function onPopState() {
  if (finishHistoryMove) return finishHistoryMove()
  // Stop waiting for the first page, whose code may never arrive.
  markStarted()
  cancelOpening()
  const pagesGoneBack = countPagesGoneBack()
  const mustCloseOverlay = pagesGoneBack > 0 && activeOverlays.size > 0
  if (mustCloseOverlay || (pagesGoneBack > 0 && hasUnsentFormOnTop())) {
    // The browser has already gone back in its history, but the page stays open. Go forward again before anything else,
    // because some pop-ups go back in the history themselves when they close.
    void enqueueNavigation(async () => {
      await moveInBrowserHistory(pagesGoneBack)
      return true
    })
    if (mustCloseOverlay) closeTopOverlay()
    else void goBackIfConfirmed(pagesGoneBack)
    return
  }
  // Read the typed URL now, because a page that is just opening may overwrite it.
  const typedUrl = getPageStack().length ? undefined : normalizePageUrl(location.hash)
  void enqueueNavigation(async () => {
    if (typedUrl) return openTypedUrl(typedUrl)
    await syncPages(getPageStack())
    return true
  })
}

/** Starts loading the page that the browser's URL names, while the app still waits for other things. */
export function preloadFirstPage(preloadParts: () => void) {
  preloadSharedParts = preloadParts
  const { path } = parseUrl(location.hash)
  if (path && !isTab(path)) void loadPageComponent(path, { showError: false })
}

/** Opens the first page: the pages from before a reload, the page that the browser's URL names, or the home tab. */
export function startNavigation(isNative: boolean) {
  addEventListener('popstate', onPopState)
  addEventListener('pageshow', ({ persisted }) => {
    // The user has come back from another website, and the browser has restored the app as it was.
    if (persisted) blockTapsOnArrival()
  })
  // A website in another tab can close that tab on the first of two quick clicks, so that the second click hits this
  // tab. The phone app doesn't need this, and its users often come back from the camera or WeChat.
  if (!isNative) {
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden) blockTapsOnArrival()
    })
  }
  addEventListener('click', () => tapCount++, true)
  return Promise.race([openFirstPage().then(blockTapsOnArrival), started])
}

async function openFirstPage() {
  if (getPageStack().length) return syncPages(getPageStack())
  const { path } = parseUrl(location.hash)
  const canOpen = await canOpenPath(path, location.hash)
  const url = canOpen ? normalizePageUrl(location.hash) : `/${homePage}`
  await updateHistoryAndPages('replaceState', [createStackEntry(url, true)])
}
