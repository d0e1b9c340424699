import { markRaw, type Component } from 'vue'
import { toast } from '@/common/feedback'
import { $emit } from './events'
import { parseUrl } from './pageUrl'
import { homePage, isTab } from './window'

declare module './events' {
  interface AppEvents {
    /** The code for something that the user has tapped has failed to load. */
    codeLoadFailed: undefined
  }
}

/**
 * The list of all pages. It's larger than the home tab's code, so it has its own file, which loads after the app has
 * started.
 */
let pageList: typeof import('./pageFiles') | undefined
/** Loads the code that most pages share. `preloadFirstPage` sets this function. */
let preloadSharedParts = () => {}
export async function loadPageList() {
  // Also preload the code that most pages share. Start a moment later, because every page needs the page list first.
  if (!pageList) setTimeout(preloadSharedParts, 120)
  return (pageList ??= await import('./pageFiles'))
}

/**
 * The home tab's component. It is part of the initial bundle, so `startApp` passes it to `setHomeTab`. The app loads
 * all other pages on demand.
 */
let homeTab: Component | undefined
export function setHomeTab(component: Component) {
  homeTab = markRaw(component)
}

/** Functions that load the other tabs, which users must be able to open before the list of all pages has loaded. */
const tabFiles = import.meta.glob<{ default: Component }>([
  '/src/pages/tabBar/{information/information,my/my}.vue',
  '/src/pages/third_goods/cart/cart.vue',
])

/**
 * Paths of pages whose code has failed to load. An empty string represents code that doesn't belong to a page.
 *
 * If the same code fails to load twice, the app may have to restart, because old browsers never request a failed file
 * again, and because an app update renames the files. The restart reopens all pages.
 */
const failedLoads = new Set<string>()

/** Returns whether the server of the app's own files responds, so that the app could restart. */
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
 * Tells the user that the code for an action has failed to load. If the same code has failed before, restarts the app
 * instead, unless its server is unreachable. `page` is the path of the page that the code belongs to, if any.
 */
export async function reportCodeLoadErrorOrRestart(page = '') {
  $emit('codeLoadFailed', undefined)
  const canRestart = failedLoads.has(page) && (await isServerReachable())
  if (canRestart) location.reload()
  else toast('网络不太好，请稍后再试')
  failedLoads.add(page)
}

/**
 * Loads the code of a page. Returns undefined if there is no such page or its code fails to load. Also tells the user
 * about the failure, unless `showError` is false.
 */
export async function loadPageComponent(path: string, { showError = true } = {}): Promise<Component | undefined> {
  if (path === homePage) return homeTab
  const fileName = `/src/${path}.vue`
  try {
    const loadFile = tabFiles[fileName] ?? (await loadPageList()).pageFiles[fileName]
    if (!loadFile) return undefined
    const { default: component } = await loadFile()
    return markRaw(component)
  } catch (error) {
    console.warn(error)
    if (showError) await reportCodeLoadErrorOrRestart(path)
    else failedLoads.add(path)
    return undefined
  }
}

/**
 * Starts loading the code of the page in the browser's URL, so that the page opens sooner. `preloadParts` loads the
 * code that most pages share.
 */
export function preloadFirstPage(preloadParts: () => void) {
  preloadSharedParts = preloadParts
  const { path } = parseUrl(location.hash)
  if (path && !isTab(path)) void loadPageComponent(path, { showError: false })
}
