import { markRaw, nextTick, shallowReactive, toRaw, type Component, type ComponentCustomOptions } from 'vue'
import type { PagePath } from './pages'
import { homePage, isTab, windowDefaults, type TabPath, type WindowSettings } from './window'
import { confirm, toast } from '@/common/feedback'
import { closeLast, endVisit, holdStrayTaps, holdTaps, layers } from '@/common/layers'
import { NoAnswer, tellNoAnswer } from '@/common/noAnswer'
import { whileLoading } from '@/common/whileLoading'
import { pageUrl, parseUrl, type Query, type QueryValues } from './address'
import { $emit } from './events'
import LoadFailed from './LoadFailed.vue'
import { takeAll, tellAll } from './lasting'
import { mayBeginWith } from './mayOpen'

declare module './events' {
  interface AppEvents {
    /** Code didn't come that a tap needs. */
    missed: undefined
  }
}

/**
 * The navigation stack. Each entry of the browser's history holds the whole stack in its `state`,
 * and `apply` makes the living pages follow it; push, replace, back, reload and typed addresses
 * all end there.
 */
type Entry = readonly [id: string, url: string]

export type PageEvent = 'show' | 'hide' | 'pullDown' | 'reachBottom' | 'scroll' | 'renew' | 'deed'

export interface Page {
  readonly id: string
  /** Tells apart what was drawn for one entry of the history: the page, and the failure that stood there before. */
  readonly drawing: number
  readonly url: string
  readonly path: PagePath
  readonly query: Query
  readonly settings: WindowSettings & typeof windowDefaults
  component: Component
  /** The title on the bar; a page may change it with `useTitle`. */
  title: string
  scrollTop: number
  /** Drawn at least once, so that it can be told that it is shown. */
  ready: boolean
  readonly hooks: Map<PageEvent, Set<(value: never) => unknown>>
  /** Which fields of a long form its user has filled in and not sent yet. The page's frame lets that last. */
  readonly typed: Record<string, boolean>
}

export const stack = shallowReactive({
  /** Every page that lives, in the order it was made: moving one in the document resets its scroll. */
  alive: [] as Page[],
  top: undefined as Page | undefined,
  depth: 0,
  /** Navigations that were asked for and haven't ended: what shows isn't what shows next. */
  turning: 0,
  /** The next page is taking its time. */
  slow: false,
})

/** The list of all pages weighs more than the home tab, so it comes in a file of its own, fetched once the app stands. */
let list: typeof import('./pageFiles') | undefined
/** Fetches what most pages draw with. */
let fetchParts = () => {}
async function allPages() {
  // On its way before the page asks for it, but behind the list, without which no page can be asked for.
  if (!list) setTimeout(fetchParts, 120)
  return (list ??= await import('./pageFiles'))
}

/** The tabs, which open before that list is there. */
const tabFiles = import.meta.glob<{ default: Component }>([
  '/src/pages/tabBar/{index/index,information/information,my/my}.vue',
  '/src/pages/third_goods/cart/cart.vue',
])

/** Browsers keep 50 entries of history; beyond that there is no way back to the first. */
const deepest = 40
let nextId = Date.now()
let drawings = 0

/** The stack that the living pages follow now. */
let current: Entry[] = []
/** How long the browser's history was then. Links followed within an outside page add to it. */
let historyLength = 0

export const kept = (): Entry[] => (history.state as { stack?: Entry[] } | null)?.stack ?? []

/** The pages that were open when the phone closed the app; `startPages` finds them as after a reload. */
export function reopen(entries: Entry[]) {
  for (const at of entries.keys()) {
    history[at ? 'pushState' : 'replaceState']({ stack: entries.slice(0, at + 1) }, '', `#${entries[at]![1]}`)
  }
}

/** A tab is made once and has no query. */
function entryFor(url: string): Entry {
  const { path } = parseUrl(url)
  return isTab(path) ? [`tab:${path}`, `/${path}`] : [String(nextId++), url]
}

/** The page on top, read aside from Vue: what loads within an effect would run again at each change of page. */
export const topPage = () => toRaw(stack).top

export const isLogin = (page?: Page) => Boolean(page?.path?.startsWith('pages/login/'))

/**
 * Whether the user is still where he was, to be asked after an awaited answer:
 *
 *     const here = stillHere()
 *     await api.user.login(…)
 *     if (here()) back()
 */
export function stillHere() {
  const id = topPage()?.id
  // Compares ids, since going back and forward makes the page anew. While the next page still loads, `current` names it
  // already: its user has left this one.
  return () => topPage()?.id === id && (current.at(-1)?.[0] ?? id) === id
}

export async function fire(page: Page | undefined, event: PageEvent, value?: unknown) {
  await Promise.all([...(page?.hooks.get(event) ?? [])].map((hook) => hook(value as never)))
}

/** Tells the page on top, when the app itself comes to the front or leaves it. */
export const fireTop = (event: 'show' | 'hide') => void fire(stack.top, event, 'app')

let renewal: Promise<void> = Promise.resolve()
/** The page on top asks anew for what it shows, since nobody knows what came of a deed. */
export const renewTop = () => void (renewal = fire(stack.top, 'renew'))
/** Waits until that is there, or got lost. */
export const renewed = () => renewal.catch(() => {})

/**
 * Waits for what a deed needs, and says whether it goes on: not without an answer, of which the user is told, nor for
 * whoever has left the page meanwhile.
 *
 *     if (!(await goesOn(userKnown()))) return
 */
export async function goesOn(...needed: Promise<unknown>[]) {
  const here = stillHere()
  try {
    await whileLoading(Promise.all(needed))
  } catch (error) {
    if (!(error instanceof NoAnswer)) throw error
    if (here()) tellNoAnswer(error)
    return false
  }
  return here()
}

/**
 * The same for all that the page on top shows. What it didn't get is asked for again, and what the deed needs `besides` is
 * waited for, too. `submit` and `payFlow` call it; so does who opens a page with what he knows:
 *
 *     if (await pageKnown()) await push('pages/…', { price: goods.data?.price })
 */
export const pageKnown = (...besides: Promise<unknown>[]) => goesOn(fire(stack.top, 'deed'), ...besides)

// ---- one navigation after the other ----

/** Nothing navigates before the first page stands: a notice that has started the app opens above what comes back. */
let begin = () => {}
const begun = new Promise<void>((resolve) => (begin = resolve))
let queue: Promise<unknown> = begun
const underWay = new Set<string>()

/** A second tap on the same thing while the first is under way opens nothing twice. */
function inTurn(name: string | undefined, job: () => Promise<boolean>): Promise<boolean> {
  if (name && underWay.has(name)) return Promise.resolve(false)
  if (name) underWay.add(name)
  stack.turning++
  const run = queue.then(job).finally(() => {
    stack.turning--
    if (name) underWay.delete(name)
  })
  queue = run.catch(() => {})
  return run
}

let arrived: (() => void) | undefined

/** The browser answers `go` with an event some time later, or never. */
function go(delta: number) {
  return new Promise<void>((resolve) => {
    const timer = setTimeout(() => arrived?.(), 500)
    arrived = () => {
      clearTimeout(timer)
      arrived = undefined
      resolve()
    }
    history.go(delta)
  })
}

const goBack = (pages: number) => go(historyLength - history.length - pages)

// ---- making the living pages follow the stack ----

/**
 * Pages whose code didn't come; an empty name stands for all else that taps have fetched in vain. Old browsers never fetch a
 * file again that was lost once, and after an update it has another name: then only a fresh start helps, which keeps all pages.
 */
const missed = new Set<string>()
const isReachable = () =>
  // eslint-disable-next-line no-restricted-globals -- asks no server of the app's, only whether it could start anew
  fetch(location.pathname, { cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )

/** Says that code didn't come which a tap needs; the second time the app starts anew, if it can. */
export async function tellMissed(page = '') {
  $emit('missed', undefined)
  if (missed.has(page) && (await isReachable())) location.reload()
  else toast('网络不太好，请稍后再试')
  missed.add(page)
}

/** Nothing if there is no such page. Says why the network brought nothing, unless the page itself does. */
async function load(path: string, quiet = false): Promise<Component | undefined> {
  const name = `/src/${path}.vue`
  try {
    const file = tabFiles[name] ?? (await allPages()).pageFiles[name]
    return file && markRaw((await file()).default)
  } catch (error) {
    console.warn(error)
    if (quiet) missed.add(path)
    else await tellMissed(path)
    return undefined
  }
}

function makePage([id, url]: Entry, component: Component, typed: Page['typed'] = {}): Page {
  const { path, query } = parseUrl(url)
  const { window: own } = component as ComponentCustomOptions
  const settings = shallowReactive({ ...windowDefaults, ...list?.pageSettings(path), ...own })
  return shallowReactive({
    id,
    drawing: drawings++,
    url,
    path: path as PagePath,
    query,
    settings,
    component,
    title: settings.title,
    scrollTop: 0,
    ready: false,
    hooks: new Map(),
    typed,
  })
}

let sign: ReturnType<typeof setTimeout>
/** A sign shows that a tap has counted, unless what it opens comes at once. */
async function withSign<Result>(coming: Promise<Result>) {
  // The timer of an earlier page still runs if the user has gone back before that page came.
  clearTimeout(sign)
  sign = setTimeout(() => (stack.slow = true), 500)
  try {
    return await coming
  } finally {
    clearTimeout(sign)
    stack.slow = false
  }
}

async function apply(entries: Entry[], component?: Component) {
  current = entries
  historyLength = history.length
  const [id, url] = entries.at(-1)!
  const before = stack.top
  if (before?.id === id) return
  if (before) {
    endVisit()
    renewal = Promise.resolve()
    void fire(before, 'hide')
  }
  let page = stack.alive.find((living) => living.id === id)
  const shownBefore = page?.ready
  if (!page) {
    page = makePage([id, url], component ?? (await withSign(load(parseUrl(url).path, true))) ?? markRaw(LoadFailed))
    // The user has gone elsewhere before the page came.
    if (current !== entries) return
    stack.alive = [...stack.alive, page]
  }
  stack.alive = stack.alive.filter((living) => isTab(living.path) || entries.some(([open]) => open === living.id))
  stack.top = page
  stack.depth = entries.length
  // From one tab to the next people go as quickly as they like.
  if (before && !(isTab(before.path) && isTab(page.path))) holdTaps()
  await nextTick()
  begin()
  // Only pages that were there before: a new one gets its first 'show' from its frame, once it has been drawn.
  // 'app' lets the page keep what its user had chosen there, also when he comes back from the login.
  if (shownBefore) void fire(page, 'show', isLogin(before) ? 'app' : undefined)
}

/** Any site may lead here, also by changing the address of a window that it has opened. Tabs do no harm. */
const distrustTaps = () => stack.top && !isTab(stack.top.path) && holdStrayTaps()

async function write(how: 'pushState' | 'replaceState', next: Entry[], component?: Component) {
  history[how]({ stack: next }, '', `#${next.at(-1)![1]}`)
  await apply(next, component)
  return true
}

// ---- what pages call ----

const named = (url: string) => `/${url.replace(/^[#/]+/, '')}`

/**
 * Whoever goes back or opens something else no longer wants what he had opened before: its code may come late, and would
 * cover the wrong page.
 */
let callOff = () => {}
let calledOff: Promise<undefined>
function changesMind() {
  callOff()
  calledOff = new Promise((resolve) => (callOff = () => resolve(undefined)))
}
changesMind()

/** One tap may open several pages, one above the other; those of an earlier tap are called off by the next. */
let taps = 0
let opening = 0

/** Loads the page that a text names, and hands it on. */
function open(
  how: string,
  text: string,
  opensTabs: boolean,
  show: (entry: Entry, component: Component) => Promise<boolean>,
) {
  const url = named(text)
  const name = `${how} ${url}`
  if (opening !== taps && !underWay.has(name)) {
    opening = taps
    changesMind()
  }
  const off = calledOff
  return inTurn(name, async () => {
    const { path } = parseUrl(url)
    const component = opensTabs || !isTab(path) ? await withSign(Promise.race([off, load(path)])) : undefined
    return component ? show(entryFor(url), component) : false
  })
}

/** Opens an address that came as text; nothing happens when it names no ordinary page. */
export const pushUrl = (text: string) =>
  open('push', text, false, (entry, component) =>
    current.length >= deepest
      ? write('replaceState', [...current.slice(0, -1), entry], component)
      : write('pushState', [...current, entry], component),
  )

export const replaceUrl = (text: string) =>
  open('replace', text, false, (entry, component) => write('replaceState', [...current.slice(0, -1), entry], component))

/** Closes all pages and opens this one, a tab or not. */
export const relaunchUrl = (text: string) =>
  open('relaunch', text, true, async (entry, component) => {
    const above = current.length - 1
    if (above > 0) await goBack(above)
    return write('replaceState', [entry], component)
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
  changesMind()
  // A second tap on the arrow closes nothing more, but a page that one has come back to may send one further back.
  return inTurn(`back from ${stack.top?.id}`, async () => {
    const above = current.length - 1
    if (above < 1) return isTab(stack.top?.path ?? '') ? false : home()
    const below = current.slice(0, -Math.min(pages, above))
    await goBack(current.length - below.length)
    // Who went back within an outside page has come too far.
    if (kept().length !== below.length) return write('pushState', below)
    await apply(kept())
    return true
  })
}

/** Goes back to the page with this address, with all that was typed there; false when it doesn't lie below. */
export async function backTo(url: string) {
  const at = current.slice(0, -1).findLastIndex(([, below]) => below === named(url))
  return at >= 0 && back(current.length - 1 - at)
}

async function home() {
  const component = await load(homePage)
  return component ? write('replaceState', [entryFor(`/${homePage}`)], component) : false
}

/** What one user has typed on the pages below is no business of the next: they are made anew when they come up. */
export function forgetPages() {
  takeAll({})
  stack.alive = stack.alive.filter((page) => page === stack.top)
}

/** Tabs outlive a sign-out. What they showed one user is no business of the next, so they are made anew when shown. */
export function forgetTabs() {
  // The home tab shows nothing of his own, and greets only once.
  stack.alive = stack.alive.filter((page) => page === stack.top || !isTab(page.path) || page.path === homePage)
}

/** Draws a page anew, from this component. */
function redraw(page: Page, component: Component) {
  const next = makePage([page.id, page.url], component, page.typed)
  stack.alive = stack.alive.map((living) => (living === page ? next : living))
  if (stack.top === page) stack.top = next
}

/** Puts a way to try again in the place of a page that can't be drawn. */
export const showFailure = (page: Page) => redraw(page, markRaw(LoadFailed))

/** Loads the top page anew after its code could not be loaded, or it could not be drawn. */
export async function retry() {
  const failed = stack.top
  const component = failed && (await load(failed.path))
  if (component && stack.top === failed) redraw(failed, component)
}

// ---- the browser's own buttons and typed addresses ----

/** Whether an address leads to a page. Without the list the page itself says that it can't be loaded, and offers to try again. */
const isKnown = async (path: string, url: string) =>
  isTab(path) ||
  (path !== '' &&
    mayBeginWith(url) &&
    allPages().then(
      ({ isPage }) => isPage(path),
      () => true,
    ))

/** How many of the open pages the browser has just left behind. */
function leftBehind() {
  const below = kept()
  const isBelow = below.length > 0 && below.every(([id], at) => id === current[at]?.[0])
  return isBelow ? current.length - below.length : 0
}

/** Under this name `Page.typed` lasts. */
export const typedOn = (id: string) => `${id} typed`
/** Known even of a page that has come back and isn't drawn yet. */
const hasTyped = ([id]: Entry) => Object.values(tellAll()[typedOn(id)] ?? {}).filter(([filled]) => filled).length >= 3
const sureToLeave = () => confirm({ content: '填好的内容还没有提交，要离开吗？', confirm: '离开', cancel: '继续填写' })

/** Who has filled in much of a long form and not sent it is asked before he leaves. */
export const mayLeave = async () => !current.slice(-1).some(hasTyped) || sureToLeave()

/** The same for all pages that a tab closes. */
export async function mayLeaveForTab() {
  // The notice that has started the app may be faster than the form that comes back.
  await begun
  if (!current.some(hasTyped)) return true
  // Outside pages would cover the question.
  while (stack.top?.settings.passing && (await back()));
  return sureToLeave()
}

function onPopState() {
  if (arrived) return arrived()
  // The first page's code may never come.
  begin()
  changesMind()
  const pages = leftBehind()
  const covered = pages > 0 && layers.size > 0
  if (covered || (pages && current.slice(-1).some(hasTyped))) {
    // The browser has gone back already, and the page is still there. That comes first: some pop-ups close by going back.
    void inTurn(undefined, () => go(pages).then(() => true))
    if (covered) closeLast()
    else void mayLeave().then((leaves) => leaves && back(pages))
    return
  }
  // Read at once: a page that is just opening may write its own address over a typed one.
  const typed = kept().length ? undefined : named(location.hash)
  void inTurn(undefined, async () => {
    if (!typed) {
      await apply(kept())
      return true
    }
    // A typed address or an ordinary link comes on top of the pages that are open.
    const { path } = parseUrl(typed)
    if (!(await isKnown(path, typed))) {
      await go(-1)
      return false
    }
    await write('replaceState', [...(isTab(path) ? [] : current.slice(0, deepest - 1)), entryFor(typed)])
    distrustTaps()
    return true
  })
}

/** Fetches the code of the page that the address names, while something else is waited for. */
export function fetchFirst(parts: () => void) {
  fetchParts = parts
  const { path } = parseUrl(location.hash)
  if (path && !isTab(path)) void load(path, true)
}

/** Starts with the pages of a reload, a typed address, or the home tab. */
export function startPages() {
  addEventListener('popstate', onPopState)
  // The browser has kept the whole page while another one was shown.
  addEventListener('pageshow', ({ persisted }) => persisted && distrustTaps())
  // By a tap over there, the site that has opened this window can also bring it to the front as it is.
  document.addEventListener('visibilitychange', () => window.opener && !document.hidden && distrustTaps())
  addEventListener('click', () => taps++, true)
  return Promise.race([openFirst().then(distrustTaps), begun])
}

async function openFirst() {
  if (kept().length) return apply(kept())
  const { path } = parseUrl(location.hash)
  await write('replaceState', [entryFor((await isKnown(path, location.hash)) ? named(location.hash) : `/${homePage}`)])
}
