import { createApp, type App as VueApp } from 'vue'
import { api, common, AbortedError, toastIfNoResponse } from '@/api'
import { $Loading } from '@/common/feedback'
import { getRetryDelay } from '@/common/retry'
import { $preview, $showImg } from '@/actions/images'
import { $navTo } from '@/actions/navigate'
import { $MdrPhone } from '@/common/masks'
import { accurateTime, filters, timeFMD, timeP } from '@/common/time'
import { $update } from '@/actions/update'
import { $getLocation, $getMerchant, $getUserInfo, $historyAdd, $MerchantAccessAdd } from '@/actions/user'
import { isNative } from '@/platform/app'
import { applyIosFixes } from '@/platform/iosFixes'
import { back } from '@/runtime'
import { closePopupsOnBack } from '@/runtime/backHandler'
import { preloadFirstPage, startNavigation, reportCodeLoadError } from '@/runtime/stack'
import { pinia, store } from '@/store'
import App from './App.vue'
import { loadVoucherCampaign } from './initialData'
import { listenForBackButton, startBackgroundTasks } from './backgroundTasks'
import { homePage } from '@/runtime/window'

/** Functions and data that all templates can use without an import. `lazyGlobals.ts` contains the rest of them. */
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

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends TemplateGlobals {}
}

/** Loads code that nearly every page needs, before the user opens a page. */
function preloadSharedCode() {
  import('@/components/show/AsyncContent.vue').catch(() => {})
  import('@/api/catalogue').catch(() => {})
}

/** Shows a toast for errors that the user has caused with a tap, and logs all others. */
function installErrorHandlers(app: VueApp) {
  // The message of a code loading error differs between browsers, so recognise the error by its identity.
  const codeLoadErrors = new WeakSet<Error>()
  addEventListener('vite:preloadError', ({ payload }) => codeLoadErrors.add(payload))

  app.config.errorHandler = (error, _component, info) => {
    // Vue's codes 5 and 6 stand for event handlers. Other code may have loaded something without the user's request.
    const isInEventHandler = /-[56]$/.test(info)
    if (error instanceof AbortedError) toastIfNoResponse(error)
    else if (codeLoadErrors.has(error as Error) && isInEventHandler) void reportCodeLoadError()
    else console.error(error)
  }

  // Errors outside of Vue come from requests that the app has sent by itself. They fail silently.
  addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof AbortedError) event.preventDefault()
  })
}

/** Restores the pages and input that the app has saved before it was closed. Returns true if there were any. */
async function restoreAppState() {
  // Listen for the back button before restoring the pages. Without a listener, Capacitor would go back by itself.
  const [savedState] = await Promise.all([window.savedState, listenForBackButton().catch(console.info)])
  if (!window.savedState) return false
  // If the code doesn't load, continue as if there were no saved state.
  const ignoreSavedState = () => (window.savedState = undefined)
  return import('./savedState')
    .then(({ restoreSavedState }) => restoreSavedState(savedState), ignoreSavedState)
    .catch(console.info)
}

/** Starts saving unsent input, so that it survives a reload. Tries again until the code for this has loaded. */
function enableStateSaving(failureCount = 1) {
  const retry = () => setTimeout(enableStateSaving, getRetryDelay(failureCount), failureCount + 1)
  void import('./savedState').then(({ startSavingState }) => startSavingState(), retry)
}

/** Creates the Vue app and opens the first page. */
export async function startApp() {
  document.documentElement.classList.toggle('native', isNative)
  const app = createApp(App)
  app.use(pinia)
  closePopupsOnBack(app)
  Object.assign(app.config.globalProperties, templateGlobals)
  installErrorHandlers(app)

  const hasRestoredState = await restoreAppState()
  applyIosFixes()
  preloadFirstPage(preloadSharedCode)
  void loadVoucherCampaign()
  const loginRestored = startBackgroundTasks()
  app.mount('#app')

  // The home tab doesn't depend on the login, but other pages might. Wait for the login, but not for more than 3
  // seconds.
  const isOtherPage = location.hash.length > 2 && !location.hash.includes(homePage)
  if (isOtherPage) await Promise.race([loginRestored, new Promise((resolve) => setTimeout(resolve, 3000))])
  await startNavigation(isNative)
  document.getElementById('launch')?.remove()

  if (hasRestoredState) {
    void import('@/platform/camera').then(({ listenForRestoredPhoto }) => listenForRestoredPhoto()).catch(console.info)
  }

  // Load everything else after 2.5 seconds, so that the images on the first page load faster.
  const loadingDelay = 2500
  if (!window.savedState) setTimeout(enableStateSaving, loadingDelay)
  const preloadPageList = () => void import('@/runtime/pageFiles').catch(() => {})
  // This code also contains the keyboard support, so load it when the user presses a key.
  addEventListener('keydown', preloadPageList, { once: true })
  setTimeout(() => {
    preloadPageList()
    preloadSharedCode()
    import('./lazyGlobals')
      .then(({ lazyGlobals }) => Object.assign(app.config.globalProperties, lazyGlobals))
      .catch(() => {})
    // Only articles need this code, but they can't show anything until it has loaded.
    import('@/components/content/sanitizeHtml').catch(() => {})
  }, loadingDelay)
}
