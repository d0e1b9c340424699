import { markRaw, nextTick, type Component } from 'vue'
import { closeTopOverlay, signalPageLeave, blockTaps, activeOverlays } from '@/common/overlays'
import {
  getPageStack,
  moveBackInBrowserHistory,
  moveInBrowserHistory,
  onBrowserNavigation,
  rememberHistoryLength,
  savePageStack,
  type Entry,
} from './browserHistory'
import { confirmLeave, hasUnsentFormOnTop } from './confirmLeave'
import LoadFailed from './LoadFailed.vue'
import { loadPageComponent, loadPageList } from './loadPageComponent'
import type { PagePath } from './pages'
import { pageUrl, parseUrl, type QueryValues } from './pageUrl'
import { restorePersistedState } from './persist'
import { isSafeStartPage } from './safeLinks'
import {
  createPage,
  createStackEntry,
  currentEntries,
  emitPageEvent,
  forgetPendingRefetch,
  isLoginPage,
  recreatePage,
  setCurrentEntries,
  stack,
  type Page,
} from './stack'
import { homePage, isTab, type TabPath } from './window'

/*
 * Opens and closes pages. Each navigation first changes the browser's history. `syncPages` then creates and removes
 * pages until they match the history. Browser buttons, typed URLs and reloads work in the same way.
 *
 * To prevent a page from opening, add a check to both `openPageUrl` (pages that the app opens) and `canOpenTypedUrl`
 * (links and typed URLs). `syncPages` is too late, because the history has already changed.
 */

/** Maximum number of open pages. Browsers only keep 50 history entries, and the user must be able to go back to all. */
const maxDepth = 40

// ---- navigation queue ----

/**
 * Starts the navigation queue, which waits until the first page is open. So if a notification has started the app, the
 * notification's page opens above the restored pages.
 */
let startNavigationQueue = () => {}
const queueStarted = new Promise<void>((resolve) => (startNavigationQueue = resolve))
/** Waits until the first page is open, or until the user has gone to another page before that. */
export const waitForFirstPage = () => queueStarted
let queue: Promise<unknown> = queueStarted
const runningNavigations = new Set<string>()

/**
 * Runs a navigation after all earlier ones have finished. If a navigation with the same name is still waiting or
 * running, does nothing and returns false, so that an impatient user opens a page only once.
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

/** Waits until all navigations that have started so far are complete or cancelled. */
export const waitForNavigations = () => queue

// ---- loading and syncing pages ----

let spinnerTimer: ReturnType<typeof setTimeout>
/** Shows a spinner if a page takes more than half a second to load, so that the user knows that the tap has worked. */
async function withDelayedSpinner<Result>(loading: Promise<Result>) {
  // Stop the timer of an earlier page. That page may still be loading if the user has gone back meanwhile.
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
 * Shows the last page of `entries`, and removes all pages that aren't in `entries` any more. Loads the page's code
 * unless it's passed as `component`.
 */
async function syncPages(entries: Entry[], component?: Component) {
  setCurrentEntries(entries)
  rememberHistoryLength()
  const [id, url] = entries.at(-1)!
  const previousPage = stack.top
  if (previousPage?.id === id) return
  if (previousPage) {
    signalPageLeave()
    forgetPendingRefetch()
    void emitPageEvent(previousPage, 'hide')
  }

  let page = stack.alive.find((alivePage) => alivePage.id === id)
  const wasShownBefore = page?.ready
  if (!page) {
    const { path } = parseUrl(url)
    const pageComponent =
      component ?? (await withDelayedSpinner(loadPageComponent(path, { showError: false }))) ?? markRaw(LoadFailed)
    // Stop if the user has opened another page meanwhile.
    if (currentEntries !== entries) return
    // `component` is only set if the user has just opened the page.
    page = createPage([id, url], pageComponent, { isNew: component !== undefined })
    stack.alive = [...stack.alive, page]
  }
  const isOpen = (alivePage: Page) => entries.some(([openId]) => openId === alivePage.id)
  stack.alive = stack.alive.filter((alivePage) => isTab(alivePage.path) || isOpen(alivePage))
  stack.top = page

  // Ignore taps for a moment, because the user's next tap may still be aimed at the previous page. Don't do this after
  // a switch between tabs, because the tab bar stays in its place.
  const isTabSwitch = previousPage && isTab(previousPage.path) && isTab(page.path)
  if (previousPage && !isTabSwitch) blockTaps()
  await nextTick()
  startNavigationQueue()
  // A new page gets its first 'show' event from `markReady` in `pageScroll.ts`, after it has been rendered.
  if (!wasShownBefore) return
  // After a login, the page keeps open sheets and selections, as if the user had come back from another app.
  const from = isLoginPage(previousPage) ? 'app' : undefined
  void emitPageEvent(page, 'show', from)
}

/**
 * Ignores taps for a second when the user comes from a link or another browser tab. A malicious website could otherwise
 * ask the user to double-tap, so that the second tap hits a button in this app. The app's four main pages don't need
 * this, because taps do no harm there.
 */
function blockTapsWhenTabAppears() {
  if (stack.top && !isTab(stack.top.path)) blockTaps(1000)
}

async function updateHistoryAndPages(method: 'pushState' | 'replaceState', entries: Entry[], component?: Component) {
  savePageStack(method, entries)
  await syncPages(entries, component)
  return true
}

function replaceTopEntry(entry: Entry, component: Component) {
  const entriesBelow = currentEntries.slice(0, -1)
  return updateHistoryAndPages('replaceState', [...entriesBelow, entry], component)
}

// ---- opening and closing pages ----

/** Makes a page's URL start with exactly one slash: `#/pages/login/login` becomes `/pages/login/login`. */
const normalizePageUrl = (url: string) => `/${url.replace(/^[#/]+/, '')}`

let resolveCancelled = () => {}
/** Resolves to undefined when the pages that are loading now are cancelled. */
let openingCancelled: Promise<undefined>
/**
 * Cancels all pages that are still loading, because the user has gone back or tapped something else. Otherwise these
 * pages would open late and cover the wrong page.
 */
function cancelLoadingPages() {
  resolveCancelled()
  // Create a new promise for the pages that will load next.
  openingCancelled = new Promise((resolve) => (resolveCancelled = () => resolve(undefined)))
}
cancelLoadingPages()

/** Number of taps since the app started. */
let tapCount = 0
/**
 * The value of `tapCount` when a page was last opened. A single tap can open several pages on top of each other, but
 * the next tap cancels all pages that are still loading.
 */
let openingTap = 0

/**
 * Loads a page and calls `show` with it. Returns false if there is no such page, it fails to load, or the user has gone
 * elsewhere meanwhile.
 */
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
    cancelLoadingPages()
  }
  // Keep this promise, because the next tap replaces `openingCancelled`.
  const cancelled = openingCancelled
  return enqueueNavigation(async () => {
    const { path } = parseUrl(url)
    if (isTab(path) && !canOpenTabs) return false
    const component = await withDelayedSpinner(Promise.race([cancelled, loadPageComponent(path)]))
    return component ? show(createStackEntry(url), component) : false
  }, name)
}

/**
 * Opens the page with this URL above the current page. Use `push` instead if the path is known, and this function for
 * URLs from menus or scanned codes. Returns false if the page hasn't opened.
 */
export function pushUrl(url: string) {
  return openPageUrl('push', url, (entry, component) => {
    // If too many pages are open, replace the current page.
    if (currentEntries.length >= maxDepth) return replaceTopEntry(entry, component)
    return updateHistoryAndPages('pushState', [...currentEntries, entry], component)
  })
}

/** Opens the page with this URL in place of the current page. */
export const replaceUrl = (url: string) => openPageUrl('replace', url, replaceTopEntry)

/** Closes all pages and opens the page with this URL, which may be a tab. */
export function relaunchUrl(url: string) {
  async function showAlone(entry: Entry, component: Component) {
    // Go back to the bottom page, which the new page then replaces.
    const pagesAbove = currentEntries.length - 1
    if (pagesAbove > 0) await moveBackInBrowserHistory(pagesAbove)
    return updateHistoryAndPages('replaceState', [entry], component)
  }
  return openPageUrl('relaunch', url, showAlone, { canOpenTabs: true })
}

/** Opens a page above the current page: `push('pages/index/newsDetail', { id })`. Returns false if it hasn't opened. */
export const push = (path: PagePath, query?: QueryValues) => pushUrl(pageUrl(path, query))
/** Opens a page in place of the current page. */
export const replace = (path: PagePath, query?: QueryValues) => replaceUrl(pageUrl(path, query))
/** Closes all pages and opens another page. */
export const relaunch = (path: PagePath, query?: QueryValues) => relaunchUrl(pageUrl(path, query))
/** Shows one of the four tabs and closes all other pages. Returns false if the page isn't a tab. */
export const switchTab = (path: TabPath) => (isTab(path) ? relaunchUrl(pageUrl(path)) : Promise.resolve(false))

/**
 * Goes back by a number of pages. If there is no page below, opens the home tab, or returns false if the current page
 * is a tab itself.
 */
export function back(pageCount = 1) {
  cancelLoadingPages()
  // The queue ignores a navigation whose name is already in use, so further taps on the back arrow do nothing until the
  // page has closed. The name contains the page's id, so that the page below can call `back` as soon as it appears.
  const name = `back from ${stack.top?.id}`
  return enqueueNavigation(async () => {
    const pagesBelow = currentEntries.length - 1
    if (pagesBelow < 1) {
      const isOnTab = isTab(stack.top?.path ?? '')
      return isOnTab ? false : openHomePage()
    }
    const remainingEntries = currentEntries.slice(0, -Math.min(pageCount, pagesBelow))
    await moveBackInBrowserHistory(currentEntries.length - remainingEntries.length)
    // The browser has gone too far if the user had already gone back within an embedded website.
    const hasGoneTooFar = getPageStack().length !== remainingEntries.length
    if (hasGoneTooFar) return updateHistoryAndPages('pushState', remainingEntries)
    await syncPages(getPageStack())
    return true
  }, name)
}

/** Goes back to an open page, which keeps the user's input. Returns false if no page below has this URL. */
export async function backTo(url: string) {
  const targetUrl = normalizePageUrl(url)
  const entriesBelow = currentEntries.slice(0, -1)
  const targetIndex = entriesBelow.findLastIndex(([, urlBelow]) => urlBelow === targetUrl)
  if (targetIndex < 0) return false
  return back(entriesBelow.length - targetIndex)
}

/** Opens the home tab in place of the only open page. */
async function openHomePage() {
  const component = await loadPageComponent(homePage)
  if (!component) return false
  return updateHistoryAndPages('replaceState', [createStackEntry(`/${homePage}`)], component)
}

/**
 * Removes the content of all covered pages and all unsent input, so that the next user doesn't see them. If the user
 * goes back to a page, the page is created again.
 */
export function discardHiddenPages() {
  restorePersistedState({})
  stack.alive = stack.alive.filter((page) => page === stack.top)
}

/**
 * Removes the tabs after a logout, so that the next user doesn't see their content. If the user opens a tab, the tab is
 * created again.
 */
export function discardTabs() {
  // Keep the home tab. It shows nothing personal, and a new home tab would show the start advertisement again.
  const canKeep = ({ path }: Page) => !isTab(path) || path === homePage
  stack.alive = stack.alive.filter((page) => page === stack.top || canKeep(page))
}

/** Shows an error message with a retry button in place of a page that can't be rendered. */
export const showPageLoadError = (page: Page) => recreatePage(page, markRaw(LoadFailed))

// ---- the browser's back button and typed URLs ----

/** Whether the app may open this URL, which comes from a link or the browser's address bar. */
async function canOpenTypedUrl(url: string) {
  const { path } = parseUrl(url)
  if (isTab(path)) return true
  if (!path || !isSafeStartPage(url)) return false
  try {
    const { isPage } = await loadPageList()
    return isPage(path)
  } catch {
    // Without the page list, the page can't load either. It then shows an error message with a retry button.
    return true
  }
}

/** Returns by how many pages the user has just gone back with the browser's back button. */
function countPagesGoneBack() {
  // The browser has already gone back in its history, but `currentEntries` still contains all pages.
  const remainingEntries = getPageStack()
  const hasGoneBack =
    remainingEntries.length > 0 && remainingEntries.every(([id], index) => id === currentEntries[index]?.[0])
  return hasGoneBack ? currentEntries.length - remainingEntries.length : 0
}

/** Opens a URL from a link or the browser's address bar above the open pages. Returns false if this isn't allowed. */
async function openTypedUrl(url: string) {
  if (!(await canOpenTypedUrl(url))) {
    // The browser has already added the URL to its history, so go back.
    await moveInBrowserHistory(-1)
    return false
  }
  const { path } = parseUrl(url)
  const entriesBelow = isTab(path) ? [] : currentEntries.slice(0, maxDepth - 1)
  await updateHistoryAndPages('replaceState', [...entriesBelow, createStackEntry(url, true)])
  blockTapsWhenTabAppears()
  return true
}

async function goBackIfConfirmed(pageCount: number) {
  if (await confirmLeave()) await back(pageCount)
}

/** Handles the browser's back and forward buttons and typed URLs. */
function onPopState() {
  // Stop waiting for the first page, because its code may never load.
  startNavigationQueue()
  cancelLoadingPages()
  const pagesGoneBack = countPagesGoneBack()
  const mustCloseOverlay = pagesGoneBack > 0 && activeOverlays.size > 0
  if (mustCloseOverlay || (pagesGoneBack > 0 && hasUnsentFormOnTop())) {
    // The browser has already gone back in its history, but the page must stay open. So go forward again. Do this
    // first, because some pop-ups go back in the history themselves when they close.
    void enqueueNavigation(async () => {
      await moveInBrowserHistory(pagesGoneBack)
      return true
    })
    if (mustCloseOverlay) closeTopOverlay()
    else void goBackIfConfirmed(pagesGoneBack)
    return
  }
  // Read the typed URL immediately, because another page that is just opening may replace it.
  const typedUrl = getPageStack().length ? undefined : normalizePageUrl(location.hash)
  void enqueueNavigation(async () => {
    if (typedUrl) return openTypedUrl(typedUrl)
    await syncPages(getPageStack())
    return true
  })
}

/** Starts listening to the browser's navigation and opens the first page. */
export function startNavigation(isNative: boolean) {
  onBrowserNavigation(onPopState)
  addEventListener('pageshow', ({ persisted }) => {
    // `persisted` means that the user has come back from another website and the browser has restored the app.
    if (persisted) blockTapsWhenTabAppears()
  })
  // If the user clicks twice on a website in another tab, the website can close its tab after the first click, so that
  // the second click hits the app. This can't happen in the phone app, whose users often come back from the camera or
  // WeChat and want to continue immediately.
  if (!isNative) {
    document.addEventListener('visibilitychange', () => {
      if (!document.hidden) blockTapsWhenTabAppears()
    })
  }
  addEventListener('click', () => tapCount++, true)
  // `queueStarted` also resolves if the user goes to another page before the first page has loaded.
  return Promise.race([openFirstPage().then(blockTapsWhenTabAppears), queueStarted])
}

/** Opens the pages from before a reload, the page in the browser's URL, or the home tab. */
async function openFirstPage() {
  if (getPageStack().length) return syncPages(getPageStack())
  const canOpen = await canOpenTypedUrl(location.hash)
  const url = canOpen ? normalizePageUrl(location.hash) : `/${homePage}`
  await updateHistoryAndPages('replaceState', [createStackEntry(url, true)])
}
