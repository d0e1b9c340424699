import { createApp } from 'vue'
import { api, common, AbortedError, toastNoResponse } from '@/api'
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
import { listenForBackButton, launch } from './launch'
import { loadBatch } from './startValues'
import { homePage } from '@/runtime/window'

/** What every template reaches by name, beside what `more.ts` holds. Scripts import the same things from where they stand. */
const members = {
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

type Members = typeof members

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends Members {}
}

/** What pages share lies in one file, which this part brings; and all of them ask the server. */
function fetchParts() {
  import('@/components/show/AsyncContent.vue').catch(() => {})
  import('@/api/catalogue').catch(() => {})
}

/** Without it nothing that is typed outlasts a reload. */
function watchOver(failures = 1) {
  const goOn = () => setTimeout(watchOver, getRetryDelay(failures), failures + 1)
  void import('./savedState').then((it) => it.startSavingState(), goOn)
}

export async function start() {
  document.documentElement.classList.toggle('native', isNative)
  const app = createApp(App)
  app.use(pinia)
  closePopupsOnBack(app)
  Object.assign(app.config.globalProperties, members)
  // Each browser has other words for code that didn't come.
  const lost = new WeakSet<Error>()
  addEventListener('vite:preloadError', ({ payload }) => lost.add(payload))
  // What a tap started ends here when there is no answer. Requests that nobody started by hand fail quietly, below.
  app.config.errorHandler = (error, _part, where) => {
    if (error instanceof AbortedError) toastNoResponse(error)
    // Parts that a page fetches by itself end here, too. Vue's numbers for what a tap calls are 5 and 6.
    else if (lost.has(error as Error) && /-[56]$/.test(where)) void reportCodeLoadError()
    else console.error(error)
  }
  addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof AbortedError) event.preventDefault()
  })

  const [left] = await Promise.all([window.savedState, listenForBackButton().catch(console.info)])
  // If that file gets lost, it is as if nothing had been left.
  const forget = () => (window.savedState = undefined)
  const goesOn =
    window.savedState &&
    (await import('./savedState').then((it) => it.restoreSavedState(left), forget).catch(console.info))
  applyIosFixes()
  preloadFirstPage(fetchParts)
  void loadBatch()
  const restored = launch()
  app.mount('#app')
  // A page opened by its address may want to know who is signed in. The home tab needn't wait.
  if (location.hash.length > 2 && !location.hash.includes(homePage)) {
    await Promise.race([restored, new Promise((done) => setTimeout(done, 3000))])
  }
  await startNavigation(isNative)
  document.getElementById('launch')?.remove()
  if (goesOn) void import('@/platform/camera').then((it) => it.listenForRestoredPhoto()).catch(console.info)
  // What comes over the network can wait until the first pictures are there.
  if (!window.savedState) setTimeout(watchOver, 2500)
  const fetchPages = () => void import('@/runtime/pageFiles').catch(() => {})
  // What makes keys tap comes with them.
  addEventListener('keydown', fetchPages, { once: true })
  // What most pages need comes behind the first pictures, unless somebody opens one before.
  setTimeout(() => {
    fetchPages()
    fetchParts()
    import('./lazyGlobals')
      .then(({ lazyGlobals }) => Object.assign(app.config.globalProperties, lazyGlobals))
      .catch(() => {})
    // Only articles need it, but then it would come last.
    import('@/components/content/sanitizeHtml').catch(() => {})
  }, 2500)
}
