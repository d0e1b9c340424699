import { createApp } from 'vue'
import { api, common, NoAnswer, tellNoAnswer } from '@/api'
import { $uniCopy } from '@/actions/copy'
import { $Loading } from '@/common/feedback'
import { $preview, $showImg } from '@/actions/images'
import { $navTo } from '@/actions/navigate'
import { $MdrPhone } from '@/common/masks'
import { $pay } from '@/actions/pay'
import { ScratchCard } from '@/actions/scratch'
import { accurateTime, filters, timeFMD, timeP } from '@/common/time'
import { $update } from '@/actions/update'
import { $Qiniu } from '@/actions/upload'
import { $getLocation, $getMerchant, $getUserInfo, $historyAdd, $MerchantAccessAdd } from '@/actions/user'
import { $wxshare } from '@/actions/wxshare'
import { isNative } from '@/platform/app'
import { awaitLatePhoto } from '@/platform/camera'
import { helpIPhones } from '@/platform/iPhone'
import { back } from '@/runtime'
import { notePopUps } from '@/runtime/popUps'
import { fetchFirst, startPages } from '@/runtime/stack'
import { pinia, store } from '@/store'
import App from './App.vue'
import { launch } from './launch'
import { askBatch } from './startValues'
import { homePage } from '@/runtime/window'

/** What every template reaches by name. Scripts import the same things from where they stand. */
const members = {
  $api: api,
  $common: common,
  $store: store,
  $Qiniu,
  $filters: filters,
  accurateTime,
  timeFMD,
  timeP,
  $Scratch: ScratchCard,
  $pay,
  $update,
  $uniCopy,
  $wxshare,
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

/** What most pages draw with lies in few files; each of these parts brings one of them. */
function fetchParts() {
  import('@/components/form/FormRows.vue').catch(() => {})
  import('@/components/show/Loaded.vue').catch(() => {})
  import('@/components/show/PriceSum.vue').catch(() => {})
}

export async function start() {
  document.documentElement.classList.toggle('native', isNative)
  const app = createApp(App)
  app.use(pinia)
  app.mixin(notePopUps)
  Object.assign(app.config.globalProperties, members)
  // What a tap started ends here when there is no answer. Requests that nobody started by hand fail quietly, below.
  app.config.errorHandler = (error) => {
    if (error instanceof NoAnswer) tellNoAnswer(error)
    else console.error(error)
  }
  addEventListener('unhandledrejection', (event) => {
    if (event.reason instanceof NoAnswer) event.preventDefault()
  })

  const left = await window.left
  const goesOn = left && (await import('./reopen').then(({ takeUp }) => takeUp(left)).catch(console.info))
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
  if (goesOn) void awaitLatePhoto()
  const watchOver = () => void import('./reopen').then((it) => it.watchOver()).catch(console.info)
  // What comes over the network can wait until the first pictures are there.
  if (window.left) watchOver()
  else setTimeout(watchOver, 2500)
  // What most pages need comes behind the first pictures, unless somebody opens one before.
  setTimeout(() => {
    import('@/runtime/pageFiles').catch(() => {})
    fetchParts()
    // Only articles need it, but then it would come last.
    import('@/components/content/clean').catch(() => {})
  }, 2500)
}
