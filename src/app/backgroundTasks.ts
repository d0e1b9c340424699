import { watch } from 'vue'
import { showConfirm, askYesNo } from '@/common/feedback'
import { closeTopOverlay } from '@/common/overlays'
import { $navTo, isSafeNavigationTarget } from '@/actions/navigate'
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
  setAppBadge,
  showNotification,
} from '@/platform/push'
import { getPermissionState } from '@/platform/permission'
import { playSound } from '@/platform/sound'
import { emitToTopPage, push } from '@/runtime'
import { isRepeatedNotification } from '@/runtime/repeatedLaunch'
import { stack, type Page } from '@/runtime/stack'
import { chat, store } from '@/store'
import { settings } from '@/common/settings'
import { loadImageHost } from './initialData'
import { isTab } from '@/runtime/window'

/**
 * Starts everything that runs independently of the open page, such as the login, the chat and push notifications. Call
 * this once when the app starts. Resolves when the stored login has been restored, or when that has failed.
 */
export function startBackgroundTasks(): Promise<void> {
  const loginRestored = restoreLogin().catch(() => {})
  onPushTap((payload, notificationId) => {
    const isRepeated = notificationId && isRepeatedNotification(String(notificationId))
    if (!isRepeated) openNotificationTarget(payload)
  })
  onPushReceive((message) => {
    if (settings.pushSound) playSound(settings.pushSound)
    // The phone itself only shows notifications while the app is in the background.
    void showNotification(message)
  })
  waitForPushClientId()
  setInterval(restoreLoginAndChat, 3000)
  onAppShow(handleAppShow)
  onAppHide(() => emitToTopPage('hide'))
  watch(
    () => [stack.top, stack.top?.settings.barColor] as const,
    ([page]) => updateSystemBars(page),
    { immediate: true, flush: 'post' },
  )
  loadMissingDataOnActivity()
  void locatePhoneIfAllowed()
  void warnIfOffline()
  void suggestNotifications()
  void loadImageHost()
  void setAppBadge(0)
  openDeepLink()
  return loginRestored
}

/**
 * Nearly every page needs the image host and the user's data. If loading them has failed, try again as soon as the user
 * opens another page or taps on something, instead of waiting for the next automatic attempt.
 */
function loadMissingDataOnActivity() {
  let imageHostRequest: Promise<void> | undefined

  function loadMissingData() {
    // Don't send a second request while the first one is pending. Browsers only open six connections to a server, and
    // the pages need them, too.
    imageHostRequest ??= loadImageHost().finally(() => (imageHostRequest = undefined))
    void waitForUser().catch(() => {})
  }

  watch(
    () => stack.top,
    (_page, previousPage) => {
      if (previousPage) loadMissingData()
    },
  )
  // Taps count as well, because a user can stay on the same page for a long time, such as a chat. Wait for a pause, so
  // that several quick taps only cause one attempt.
  let timer = 0
  addEventListener(
    'click',
    () => {
      clearTimeout(timer)
      timer = window.setTimeout(loadMissingData, 500)
    },
    true,
  )
}

/**
 * Handles Android's back button: closes the top overlay, leaves the page, or quits the app on a main tab. Does nothing
 * until the first page is open, because the button would otherwise close a page that is still being restored.
 */
export const listenForBackButton = () =>
  onBackButton(() => {
    const hasClosedOverlay = closeTopOverlay()
    if (hasClosedOverlay || !stack.top) return
    if (isTab(stack.top.path)) void quitApp()
    else void leavePage()
  })

/** Adapts the phone's status bar and keyboard toolbar to the current page. */
function updateSystemBars(page?: Page) {
  const { accessoryBar, barColor } = page?.settings ?? {}
  void setAccessoryBarVisible(accessoryBar !== false)
  void setStatusBarTextColor(barColor ? 'white' : 'dark')
}

/** Updates everything that may have changed while the app was in the background. */
function handleAppShow() {
  if (store.isAnothers()) {
    // Another user has signed in from a different browser tab. Clear the history state, so that the reload doesn't
    // restore the previous user's input.
    history.replaceState(null, '')
    // On a slow network, the reload takes a while. The user could otherwise still tap on the previous user's page.
    document.body.hidden = true
    return location.reload()
  }
  emitToTopPage('show')
  void loadImageHost()
  restoreLogin().catch(() => {})
  void setAppBadge(0)
  // The phone may have closed the connection without telling the app, so open a new one.
  chat.closeConnect()
  restoreLoginAndChat()
  if (store.timerflag) openDeepLink()
}

/**
 * Opens the target of a notification. The payload is either the target itself or a JSON object with the target as
 * `page`.
 */
export function openNotificationTarget(payload: string) {
  let target: unknown
  try {
    target = (JSON.parse(payload) as { page?: unknown } | null)?.page
  } catch {
    // The payload isn't JSON, so it has to be the target itself.
    if (isSafeNavigationTarget(payload)) $navTo(payload)
    return
  }
  if (typeof target !== 'string' || !target || !isSafeNavigationTarget(target)) return
  setTimeout(() => $navTo(target), 1000)
}

/** Stores the phone's id for push notifications as soon as the push service has assigned one. */
function waitForPushClientId() {
  const timer = setInterval(() => {
    const id = getPushClientId()
    if (!id || id === 'null') return
    clearInterval(timer)
    store.setCid(id)
  }, 1000)
}

/**
 * Opens the page for the deep link `scheme://key=value` with which another app has opened this app. Each link opens
 * once.
 */
export function openDeepLink() {
  setTimeout(async () => {
    const link = await takeDeepLink()
    const [, key, value = ''] = /:\/\/([^=]*)=([^=]*)/.exec(link) ?? []
    // `chipnub` comes from an app that reads cattle chips. The value is the number of the chip.
    if (key === 'chipnub') void push('pages/buysellcattle/cardindex', { cardId: value })
    // `wuliuorder` opens the page where drivers take freight orders.
    if (key === 'wuliuorder') void push('pages/my/driverorder/driverorderJD')
  }, 1000)
}

/** Updates the phone's location. Never asks for permission: the first page that needs the location does that. */
async function locatePhoneIfAllowed() {
  if ((await getPermissionState('location')) === 'granted') await $getLocation()
}

async function warnIfOffline() {
  if (await isOnline()) return
  const content = '网络异常,请检查网络是否连接正常再重启软件'
  // The message suggests restarting the app. Repeating the failed requests is enough, and it keeps the restored pages.
  if (await showConfirm({ title: '提示', content })) retryFailedRequests()
}

/**
 * Asks the user to turn on notifications in the phone's settings. On Android, a user who declines is never asked again.
 */
async function suggestNotifications() {
  if (storage.get('tongzhiquanxian') || (await requestNotificationPermission())) return
  const content = '您还没有开启通知权限，无法接受到消息通知，请前往设置！'
  const wantsSettings = await askYesNo({
    title: '通知权限开启提醒',
    content,
    confirmText: '去设置',
    cancelText: '取消',
  })
  if (wantsSettings) void openNotificationSettings()
  // `undefined` means that the dialog has closed without an answer, for example because the user has left the page.
  const hasDeclined = wantsSettings === false
  if (hasDeclined && system === 'android') storage.set('tongzhiquanxian', true)
}
