import { createApp, type App as VueApp, type Component } from 'vue'
import { $preview, $showImg } from '@/actions/images'
import { $navTo } from '@/actions/navigate'
import { $update } from '@/actions/update'
import { $getLocation, $getMerchant, $getUserInfo, $historyAdd, $MerchantAccessAdd } from '@/actions/user'
import { api, common, AbortedError, toastIfNoResponse } from '@/api'
import { $Loading } from '@/common/feedback'
import { $MdrPhone } from '@/common/masks'
import { getRetryDelay } from '@/common/retry'
import { accurateTime, filters, timeFMD, timeP } from '@/common/time'
import { treatDoubleTapsAsSingle } from '@/common/treatDoubleTapsAsSingle'
import { isNative } from '@/platform/app'
import { applyIosFixes } from '@/platform/iosFixes'
import { back } from '@/runtime'
import { closePopupsOnBack } from '@/runtime/backHandler'
import { preloadFirstPage, reportCodeLoadErrorOrRestart, setHomeTab } from '@/runtime/loadPageComponent'
import { startNavigation } from '@/runtime/navigation'
import { homePage } from '@/runtime/window'
import { pinia, store } from '@/store'
import App from './App.vue'
import { listenForBackButton, startBackgroundTasks } from './backgroundTasks'
import { loadVoucherCampaign } from './initialData'

/**
 * Functions and data that all templates can use without an import, in addition to the functions in `lazyGlobals.ts`.
 */
const templateGlobals = {
  $api: api,
  $common: common,
  $store: store,
  $filters: filters,
  accurateTime,
  timeFMD,
  timeP,
  $update,
  $getMerchant,
  $historyAdd,
  $MdrPhone,
  $MerchantAccessAdd,
  $getUserInfo,
  $showImg,
  $preview,
  $Loading,
  $console: console.info,
  $getLocation,
  $navTo,
  $back: () => back(),
}

type TemplateGlobals = typeof templateGlobals

declare global {
  interface Window {
    /**
     * Applies the app's stylesheet, and resolves once it has loaded. Keeps trying if the stylesheet fails to load.
     * `build/preloadStylesPlugin.ts` defines this function. It is missing on the development server, which adds the
     * styles itself.
     */
    applyStyles?: () => Promise<unknown>
  }
}

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends TemplateGlobals {}
}

/** Preloads code that nearly every page needs. */
function preloadSharedCode() {
  import('@/components/show/AsyncContent.vue').catch(() => {})
  import('@/api/catalogue').catch(() => {})
}

/** Handles errors that no other code has caught. Tells the user about network problems, and logs everything else. */
function installErrorHandlers(app: VueApp) {
  // Remember which errors occurred while loading code. Their messages differ between browsers, so checking the message
  // isn't enough.
  const codeLoadErrors = new WeakSet<Error>()
  addEventListener('vite:preloadError', ({ payload }) => codeLoadErrors.add(payload))

  app.config.errorHandler = (error, _component, info) => {
    // Vue's error codes 5 and 6 stand for event handlers.
    const isInEventHandler = /-[56]$/.test(info)
    // Only tell the user that code is missing if a tap needed this code.
    const hasTapFailed = isInEventHandler && codeLoadErrors.has(error as Error)
    if (error instanceof AbortedError) toastIfNoResponse(error)
    else if (hasTapFailed) void reportCodeLoadErrorOrRestart()
    else console.error(error)
  }

  // Errors outside of Vue come from requests that the app has sent by itself, so the user doesn't need to know.
  addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof AbortedError) event.preventDefault()
  })
}

/** Restores the open pages and unsent input from before the phone closed the app. Returns true if this succeeded. */
async function restoreAppState() {
  // Listen for the back button before restoring the pages. Without a listener, Capacitor would go back by itself.
  const [savedState] = await Promise.all([window.savedState, listenForBackButton().catch(console.info)])
  if (!window.savedState) return false

  const savedStateModule = await import('./savedState').catch(() => undefined)
  if (!savedStateModule) {
    // The code hasn't loaded, so continue as if there were no saved state.
    window.savedState = undefined
    return false
  }
  try {
    return savedStateModule.restoreStateAndStartSaving(savedState)
  } catch (error) {
    console.info(error)
    return false
  }
}

/**
 * Starts saving the open pages and unsent input whenever the user leaves the app. The code for this loads separately.
 * If this code fails to load, the app keeps trying.
 */
async function startSavingStateWithRetry(previousFailures = 0) {
  const savedStateModule = await import('./savedState').catch(() => undefined)
  if (savedStateModule) return savedStateModule.startSavingState()
  const failureCount = previousFailures + 1
  setTimeout(() => startSavingStateWithRetry(failureCount), getRetryDelay(failureCount))
}

/** Creates the Vue app and opens the first page. */
export async function startApp(homeTab: Component) {
  treatDoubleTapsAsSingle()
  setHomeTab(homeTab)
  document.documentElement.classList.toggle('native', isNative)
  const app = createApp(App)
  app.use(pinia)
  closePopupsOnBack(app)
  Object.assign(app.config.globalProperties, templateGlobals)
  installErrorHandlers(app)

  const [hasRestoredState] = await Promise.all([restoreAppState(), window.applyStyles?.()])
  applyIosFixes()
  preloadFirstPage(preloadSharedCode)
  void loadVoucherCampaign()
  const loginRestored = startBackgroundTasks()
  app.mount('#app')

  // Most pages depend on the login, so wait up to 3 seconds for it. The home page, which also opens for an empty hash
  // (`#/`), doesn't need the login.
  const startsOnHomePage = location.hash.length <= 2 || location.hash.includes(homePage)
  if (!startsOnHomePage) await Promise.race([loginRestored, new Promise((resolve) => setTimeout(resolve, 3000))])
  await startNavigation(isNative)
  document.getElementById('launch')?.remove()

  if (hasRestoredState) {
    void import('@/platform/camera').then(({ listenForRestoredPhoto }) => listenForRestoredPhoto()).catch(console.info)
  }

  // Load everything else after 2.5 seconds, so that the images on the first page load faster.
  const loadingDelay = 2500
  if (!window.savedState) setTimeout(startSavingStateWithRetry, loadingDelay)
  const preloadPageList = () => void import('@/runtime/pageFiles').catch(() => {})
  // The page list also contains the keyboard support, so load the list as soon as the user presses a key.
  addEventListener('keydown', preloadPageList, { once: true })
  setTimeout(() => {
    preloadPageList()
    preloadSharedCode()
    import('./lazyGlobals')
      .then(({ lazyGlobals }) => Object.assign(app.config.globalProperties, lazyGlobals))
      .catch(() => {})
    // Articles can't show their content until this code has loaded.
    import('@/components/content/sanitizeHtml').catch(() => {})
  }, loadingDelay)
}
