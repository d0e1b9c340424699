import { watch } from 'vue'
import { showConfirm, askYesNo } from '@/common/feedback'
import { closeTopOverlay } from '@/common/overlays'
import { $navTo, isSafeTarget } from '@/actions/navigate'
import { leavePage } from '@/actions/leavePage'
import { storage } from '@/common/storage'
import { retryFailedRequests } from '@/common/failedRequests'
import { $getLocation, restoreLoginAndChat, restoreLogin, waitForUser } from '@/actions/user'
import {
  isOnline,
  onAppHide,
  onAppShow,
  onBackButton,
  quitApp,
  setStatusBarTextColor,
  setAccessoryBarVisible,
  system,
  takeDeepLink,
} from '@/platform/app'
import {
  requestNotificationPermission,
  onPushReceive,
  onPushTap,
  openNotificationSettings,
  getPushClientId,
  setBadge,
  showNotification,
} from '@/platform/push'
import { getPermissionState } from '@/platform/permission'
import { playSound } from '@/platform/sound'
import { emitToTopPage, push } from '@/runtime'
import { isRepeatedNotification } from '@/runtime/repeatedLaunch'
import { stack, type Page } from '@/runtime/stack'
import { chat, store } from '@/store'
import { settings } from '@/common/settings'
import { loadImageHost } from './startValues'
import { isTab } from '@/runtime/window'

/** What runs once when the app starts. Gives back when it is known who is signed in. */
export function launch(): Promise<void> {
  const restored = restoreLogin().catch(() => {})
  onPushTap((payload, notice) => {
    if (!notice || !isRepeatedNotification(String(notice))) openNotificationTarget(payload)
  })
  onPushReceive((message) => {
    if (settings.pushSound) playSound(settings.pushSound)
    // The phone itself shows messages only while the app is in the back.
    void showNotification(message)
  })
  learnClientId()
  setInterval(restoreLoginAndChat, 3000)
  onAppShow(show)
  onAppHide(() => emitToTopPage('hide'))
  watch(
    () => [stack.top, stack.top?.settings.barColor] as const,
    ([page]) => suitPage(page),
    {
      immediate: true,
      flush: 'post',
    },
  )
  // Nearly every page shows pictures and something of its user, who needn't wait there until the app asks by itself.
  let asking: Promise<void> | undefined
  const askMissing = () => {
    // Not again while one waits: a browser has only six connections to a server, and pages need them.
    asking ??= loadImageHost().finally(() => (asking = undefined))
    void waitForUser().catch(() => {})
  }
  watch(
    () => stack.top,
    (_page, before) => before && askMissing(),
  )
  // Nor need he who stays on a page, such as a chat, and taps there. Quick taps ask once.
  let tapped = 0
  addEventListener(
    'click',
    () => {
      clearTimeout(tapped)
      tapped = window.setTimeout(askMissing, 500)
    },
    true,
  )
  void findPhone()
  void warnOffline()
  void offerNotifications()
  void loadImageHost()
  void setBadge(0)
  openDeepLink()
  return restored
}

/**
 * Android's back key. Before the first page stands it would close the one that is just coming back. Until somebody listens,
 * Capacitor goes back by itself, so this is called before the pages are put back.
 */
export const listenForBackButton = () =>
  onBackButton(() => {
    if (closeTopOverlay() || !stack.top) return
    void (isTab(stack.top.path) ? quitApp() : leavePage())
  })

/** The phone's own bars follow the page on top. */
function suitPage(page?: Page) {
  const { accessoryBar, barColor } = page?.settings ?? {}
  void setAccessoryBarVisible(accessoryBar !== false)
  void setStatusBarTextColor(barColor ? 'white' : 'dark')
}

/** What runs each time the app comes back to the front. */
function show() {
  if (store.isAnothers()) {
    // Without its state nothing comes back that the former user has typed.
    history.replaceState(null, '')
    // On a slow network the old page would take taps until the new one comes.
    document.body.hidden = true
    return location.reload()
  }
  emitToTopPage('show')
  void loadImageHost()
  restoreLogin().catch(() => {})
  void setBadge(0)
  // The phone may have cut the connection unnoticed.
  chat.closeConnect()
  restoreLoginAndChat()
  if (store.timerflag) openDeepLink()
}

/** A tapped notice names its target, or a record with the target as `page`. */
export function openNotificationTarget(payload: string) {
  let page: unknown
  try {
    page = (JSON.parse(payload) as { page?: unknown } | null)?.page
  } catch {
    return isSafeTarget(payload) ? $navTo(payload) : undefined
  }
  if (typeof page !== 'string' || !page || !isSafeTarget(page)) return
  setTimeout(() => $navTo(page), 1000)
}

/** The push service needs a moment to know this phone. */
function learnClientId() {
  const timer = setInterval(() => {
    const id = getPushClientId()
    if (!id || id === 'null') return
    clearInterval(timer)
    store.setCid(id)
  }, 1000)
}

/** Another app opened this one with `scheme://key=value`. The link leads once, and nobody later on. */
export function openDeepLink() {
  setTimeout(async () => {
    const [, key, value = ''] = /:\/\/([^=]*)=([^=]*)/.exec(await takeDeepLink()) ?? []
    if (key === 'chipnub') void push('pages/buysellcattle/cardindex', { cardId: value })
    if (key === 'wuliuorder') void push('pages/my/driverorder/driverorderJD')
  }, 1000)
}

/** Who hasn't allowed it yet is asked by the first page that needs it. */
async function findPhone() {
  if ((await getPermissionState('location')) === 'granted') await $getLocation()
}

async function warnOffline() {
  if (await isOnline()) return
  const content = '网络异常,请检查网络是否连接正常再重启软件'
  // A new start would throw away what has come back.
  if (await showConfirm({ title: '提示', content })) retryFailedRequests()
}

async function offerNotifications() {
  if (storage.get('tongzhiquanxian') || (await requestNotificationPermission())) return
  const content = '您还没有开启通知权限，无法接受到消息通知，请前往设置！'
  const wants = await askYesNo({ title: '通知权限开启提醒', content, confirmText: '去设置', cancelText: '取消' })
  if (wants) void openNotificationSettings()
  // Who was called away from the question hasn't said no.
  if (wants === false && system === 'android') storage.set('tongzhiquanxian', true)
}
