import { createApp } from 'vue'
import { api, common, NoAnswer, tellNoAnswer } from '@/api'
import { $Loading } from '@/common/feedback'
import { pauseAfter } from '@/common/goOnTrying'
import { $preview, $showImg } from '@/actions/images'
import { $navTo } from '@/actions/navigate'
import { $MdrPhone } from '@/common/masks'
import { accurateTime, filters, timeFMD, timeP } from '@/common/time'
import { $update } from '@/actions/update'
import { $getLocation, $getMerchant, $getUserInfo, $historyAdd, $MerchantAccessAdd } from '@/actions/user'
import { isNative } from '@/platform/app'
import { helpIPhones } from '@/platform/iPhone'
import { back } from '@/runtime'
import { notePopUps } from '@/runtime/popUps'
import { fetchFirst, startPages, tellMissed } from '@/runtime/stack'
import { pinia, store } from '@/store'
import App from './App.vue'
import { heedBackKey, launch } from './launch'
import { askBatch } from './startValues'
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
  import('@/components/show/Loaded.vue').catch(() => {})
  import('@/api/catalogue').catch(() => {})
}

/** Without it nothing that is typed outlasts a reload. */
function watchOver(failures = 1) {
  const goOn = () => setTimeout(watchOver, pauseAfter(failures), failures + 1)
  void import('./reopen').then((it) => it.watchOver(), goOn)
}

export async function start() {
  document.documentElement.classList.toggle('native', isNative)
  const app = createApp(App)
  app.use(pinia)
  notePopUps(app)
  Object.assign(app.config.globalProperties, members)
  // Each browser has other words for code that didn't come.
  const lost = new WeakSet<Error>()
  addEventListener('vite:preloadError', ({ payload }) => lost.add(payload))
  // What a tap started ends here when there is no answer. Requests that nobody started by hand fail quietly, below.
  app.config.errorHandler = (error, _part, where) => {
    if (error instanceof NoAnswer) tellNoAnswer(error)
    // Parts that a page fetches by itself end here, too. Vue's numbers for what a tap calls are 5 and 6.
    else if (lost.has(error as Error) && /-[56]$/.test(where)) void tellMissed()
    else console.error(error)
  }
  addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof NoAnswer) event.preventDefault()
  })

  const [left] = await Promise.all([window.left, heedBackKey().catch(console.info)])
  // If that file gets lost, it is as if nothing had been left.
  const forget = () => (window.left = undefined)
  const goesOn = window.left && (await import('./reopen').then((it) => it.takeUp(left), forget).catch(console.info))
  helpIPhones()
  fetchFirst(fetchParts)
  void askBatch()
  const restored = launch()
  app.mount('#app')
  // A page opened by its address may want to know who is signed in. The home tab needn't wait.
  if (location.hash.length > 2 && !location.hash.includes(homePage)) {
    await Promise.race([restored, new Promise((done) => setTimeout(done, 3000))])
  }
  await startPages()
  document.getElementById('launch')?.remove()
  if (goesOn) void import('@/platform/camera').then((it) => it.awaitLatePhoto()).catch(console.info)
  // What comes over the network can wait until the first pictures are there.
  if (!window.left) setTimeout(watchOver, 2500)
  const fetchPages = () => void import('@/runtime/pageFiles').catch(() => {})
  // What makes keys tap comes with them.
  addEventListener('keydown', fetchPages, { once: true })
  // What most pages need comes behind the first pictures, unless somebody opens one before.
  setTimeout(() => {
    fetchPages()
    fetchParts()
    import('./more').then(({ more }) => Object.assign(app.config.globalProperties, more)).catch(() => {})
    // Only articles need it, but then it would come last.
    import('@/components/content/clean').catch(() => {})
  }, 2500)
}
