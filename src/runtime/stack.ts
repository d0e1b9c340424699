import { shallowReactive, toRaw, type Component, type ComponentCustomOptions } from 'vue'
import type { Entry } from './browserHistory'
import type { PagePath } from './pages'
import { parseUrl, type Query } from './pageUrl'
import { isTab, windowDefaults, type WindowSettings } from './window'

/*
 * The open pages. They are stored in three places, which change in this order:
 *
 * 1. `history.state` contains a list of the open pages, from bottom to top, and survives a reload. Each open page has
 *    one entry in the browser's history, whose state lists all pages from the bottom up to that page. `back`,
 *    `relaunchUrl` and `countPagesGoneBack` rely on these entries. `getPageStack` reads the state.
 * 2. `currentEntries` is the app's copy of this list. Each navigation updates it right after the history. The browser's
 *    back button changes `history.state` without asking the app, and `navigation.ts` compares both lists to find out
 *    what the user has done. `createPageCheck` also reads the copy, because the copy already contains a page that is
 *    still loading.
 * 3. `stack.alive` contains the rendered pages, and `stack.top` the page that the user sees. Both change once the code
 *    of a new page has loaded. Most other code only needs these two.
 */

export type PageEvent =
  | 'show'
  | 'hide'
  | 'pullDown'
  | 'reachBottom'
  | 'scroll'
  | 'refetch'
  | 'beforeSubmit'
  | 'beforePayment'

export interface Page {
  readonly id: string
  /** Changes when the page is rendered from scratch, for example to retry after an error. The `id` stays the same. */
  readonly renderKey: number
  readonly url: string
  /**
   * Whether the page was opened by a link or a typed URL, and not by the app itself. Anybody can create such a link, so
   * don't trust its query.
   */
  readonly isOpenedByUrl: boolean
  readonly path: PagePath
  readonly query: Query
  readonly settings: WindowSettings & typeof windowDefaults
  component: Component
  /** Whether the user has just opened the page. False if the app had to recreate the page after a restart. */
  readonly isNew: boolean
  /** Text in the title bar. Pages change it with `useSetTitle`. */
  title: string
  scrollTop: number
  /** Whether the page has been rendered at least once, so that it can receive 'show' events. */
  ready: boolean
  readonly hooks: Map<PageEvent, Set<(value: never) => unknown>>
  /**
   * Form fields with unsent input that the user may not want to lose, keyed by field name. The app asks for
   * confirmation before closing the page if there are at least three such fields, or if one of them is 'important'.
   */
  readonly unsentFields: Record<string, boolean | 'important'>
}

export const stack = shallowReactive({
  /**
   * All existing pages in the order of their creation. Don't reorder them, because a page loses its scroll position
   * when it's moved in the DOM.
   */
  alive: [] as Page[],
  top: undefined as Page | undefined,
  /** Number of navigations that have been requested and haven't finished yet. */
  pendingNavigations: 0,
  /** Whether the next page takes so long to load that the app shows a spinner. */
  isNavigationSlow: false,
})

let nextId = Date.now()
let nextRenderKey = 0

/** The open pages from bottom to top. The last one may still be loading. */
export let currentEntries: Entry[] = []
export function setCurrentEntries(entries: Entry[]) {
  currentEntries = entries
}

/** Returns the ids of the open pages from bottom to top. The last page may still be loading. */
export const getOpenPageIds = () => currentEntries.map(([id]) => id)

/**
 * Prefix of a page's id if a link or a typed URL has opened the page. The information is part of the id so that it
 * survives a reload.
 */
const openedByUrlMark = 'url:'

export function createStackEntry(url: string, isOpenedByUrl = false): Entry {
  const { path } = parseUrl(url)
  // Each tab only exists once and has no query, so its path is enough to identify it.
  if (isTab(path)) return [`tab:${path}`, `/${path}`]
  const id = String(nextId++)
  return [isOpenedByUrl ? openedByUrlMark + id : id, url]
}

export function createPage(
  [id, url]: Entry,
  component: Component,
  { isNew = false, unsentFields = {} }: Partial<Pick<Page, 'isNew' | 'unsentFields'>> = {},
): Page {
  const { path, query } = parseUrl(url)
  const { window: ownSettings } = component as ComponentCustomOptions
  const settings = shallowReactive({ ...windowDefaults, ...ownSettings })
  return shallowReactive({
    id,
    renderKey: nextRenderKey++,
    url,
    isOpenedByUrl: id.startsWith(openedByUrlMark),
    path: path as PagePath,
    query,
    settings,
    component,
    isNew,
    title: settings.title,
    scrollTop: 0,
    ready: false,
    hooks: new Map(),
    unsentFields,
  })
}

/** Renders a page from scratch with another component. The page keeps its URL and its place in the stack. */
export function recreatePage(page: Page, component: Component) {
  const newPage = createPage([page.id, page.url], component, { unsentFields: page.unsentFields })
  stack.alive = stack.alive.map((alivePage) => (alivePage === page ? newPage : alivePage))
  if (stack.top === page) stack.top = newPage
}

/**
 * Returns the page that the user sees. Unlike `stack.top`, the result isn't reactive, so a Vue effect that calls this
 * function doesn't run again when the user opens another page.
 */
export const getTopPage = () => toRaw(stack).top

/** Whether a page is one of the login pages. These include the pages for registering and for resetting the password. */
export const isLoginPage = (page?: Page) => Boolean(page?.path?.startsWith('pages/login/'))

/**
 * Returns a function that checks whether the user is still on the current page. Call that function after an `await`:
 *
 *     const isStillHere = createPageCheck()
 *     await api.user.login(…)
 *     if (isStillHere()) back()
 */
export function createPageCheck() {
  const startId = getTopPage()?.id
  return function isStillHere() {
    // Compare ids and not page objects, because a page is recreated when the user goes back and forward again.
    if (getTopPage()?.id !== startId) return false
    // If another page is still loading, it's already the last entry. The user is about to leave the current page then.
    const lastEntry = currentEntries.at(-1)
    if (!lastEntry) return true
    const [lastId] = lastEntry
    return lastId === startId
  }
}

/** Calls all listeners that a page has registered for an event, and waits until they have finished. */
export async function emitPageEvent(page: Page | undefined, event: PageEvent, value?: unknown) {
  const hooks = [...(page?.hooks.get(event) ?? [])]
  await Promise.all(hooks.map((hook) => hook(value as never)))
}

/**
 * Tells the top page that the app has come to the front or gone to the background. The value 'app' tells `onShow` that
 * the user hasn't come from another page.
 */
export const emitToTopPage = (event: 'show' | 'hide') => void emitPageEvent(stack.top, event, 'app')

let refetching: Promise<void> = Promise.resolve()
/** Makes the top page reload its data, for example if the app doesn't know whether an action has succeeded. */
export function refetchTopPage() {
  refetching = emitPageEvent(stack.top, 'refetch')
}
/** Makes later calls of `waitForRefetch` ignore the page that the user has just left. */
export function forgetPendingRefetch() {
  refetching = Promise.resolve()
}
/** Waits until the top page has reloaded its data or has failed to do so. */
export const waitForRefetch = () => refetching.catch(() => {})
