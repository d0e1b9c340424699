import { watch } from 'vue'
import { leavePage } from '@/actions/leavePage'
import { $navTo, isSafeNavigationTarget } from '@/actions/navigate'
import { openOrRefetchPage } from '@/actions/openOrRefetchPage'
import { hasRecentExternalPayment } from '@/actions/payment/unconfirmedPayments'
import { $getLocation, restoreLoginAndChat, restoreLogin, waitForUser } from '@/actions/user'
import { recordExternalChange } from '@/api/staleData'
import { retryFailedRequests } from '@/common/failedRequests'
import { showConfirm, askYesNo } from '@/common/feedback'
import { closeTopOverlay } from '@/common/overlays'
import { settings } from '@/common/settings'
import { storage } from '@/common/storage'
import { updateToday } from '@/common/today'
import {
  isOnline,
  onAppHide,
  onAppShow,
  onBackButton,
  quitApp,
  setStatusBarTextColor,
  setKeyboardAccessoryBarVisible,
  system,
  consumeDeepLink,
} from '@/platform/app'
import { getPermissionState } from '@/platform/permission'
import {
  requestNotificationPermission,
  onPushMessage,
  onNotificationTap,
  openNotificationSettings,
  getPushClientId,
  setAppBadge,
  showNotification,
} from '@/platform/push'
import { playSound } from '@/platform/sound'
import { emitToTopPage, push } from '@/runtime'
import { isRepeatedNotification } from '@/runtime/repeatedLaunch'
import { stack, type Page } from '@/runtime/stack'
import { isTab } from '@/runtime/window'
import { chat, store } from '@/store'
import { loadImageHost } from './initialData'

/**
 * Delay in milliseconds before the app opens the page for a notification or deep link. If the notification or link has
 * started the app, the first page isn't open yet.
 */
const linkDelay = 1000

/**
 * Starts everything that runs independently of the open page, such as the login, the chat and push notifications. Call
 * this function once when the app starts. Its promise resolves when the app has tried to restore the stored login.
 */
export function startBackgroundTasks(): Promise<void> {
  const loginRestored = restoreLogin().catch(() => {})
  onNotificationTap((payload, notificationId) => {
    const isRepeated = notificationId && isRepeatedNotification(String(notificationId))
    if (!isRepeated) openNotificationTarget(payload)
  })
  onPushMessage((message) => {
    if (settings.pushSound) playSound(settings.pushSound)
    // While the app is open, the phone doesn't show push notifications by itself, so the app has to show them.
    void showNotification(message)
  })
  savePushIdWhenAvailable()
  setInterval(restoreLoginAndChat, 3000)
  setInterval(updateToday, 1000)
  onAppShow(handleAppShow)
  onAppHide(() => emitToTopPage('hide'))
  watch(
    () => [stack.top, stack.top?.settings.barColor] as const,
    ([page]) => updateSystemBars(page),
    { immediate: true, flush: 'post' },
  )
  loadMissingDataOnActivity()
  void updateLocationIfPermitted()
  void offerRetryIfOffline()
  void askToEnableNotifications()
  void loadImageHost()
  void setAppBadge(0)
  openPendingDeepLink()
  return loginRestored
}

/**
 * If the image host or the user's data failed to load, tries again when the user opens another page or taps on
 * something. Nearly every page needs this data, so don't wait for the next automatic attempt.
 */
function loadMissingDataOnActivity() {
  let imageHostRequest: Promise<void> | undefined

  function loadMissingData() {
    // Only send one request at a time. Browsers open no more than six connections to a server, and the open page needs
    // some of these connections for its own requests.
    imageHostRequest ??= loadImageHost().finally(() => (imageHostRequest = undefined))
    void waitForUser().catch(() => {})
  }

  watch(
    () => stack.top,
    (_page, previousPage) => {
      if (previousPage) loadMissingData()
    },
  )
  // React to taps as well, because a user can stay on the same page for a long time, for example in a chat. Wait for a
  // pause of half a second, so that several quick taps only cause one attempt.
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

/** Handles Android's back button: closes the top overlay, leaves the page, or quits the app on a main tab. */
export const listenForBackButton = () =>
  onBackButton(() => {
    const hasClosedOverlay = closeTopOverlay()
    if (hasClosedOverlay) return
    const currentPage = stack.top
    // Ignore the back button until the first page is open. It would otherwise close a page that is still being
    // restored.
    if (!currentPage) return
    if (isTab(currentPage.path)) void quitApp()
    else void leavePage()
  })

/** Adapts the phone's status bar and the toolbar above its keyboard to the current page. */
function updateSystemBars(page?: Page) {
  const showKeyboardToolbar = page?.settings.accessoryBar !== false
  void setKeyboardAccessoryBarVisible(showKeyboardToolbar)
  // Coloured title bars have white text, so the status bar needs white text, too.
  const hasColoredTitleBar = Boolean(page?.settings.barColor)
  void setStatusBarTextColor(hasColoredTitleBar ? 'white' : 'dark')
}

/** Updates everything that may have changed while the app was in the background. */
function handleAppShow() {
  if (store.isAnothers()) {
    // Another user has signed in from a different browser tab, so reload this tab for the new user. Clear the history
    // state first. The reload would otherwise restore the previous user's input.
    history.replaceState(null, '')
    // Hide the previous user's page, because the reload can take a while on a slow network.
    document.body.hidden = true
    return location.reload()
  }
  updateToday()
  if (hasRecentExternalPayment()) recordExternalChange()
  emitToTopPage('show')
  void loadImageHost()
  restoreLogin().catch(() => {})
  void setAppBadge(0)
  // The phone may have closed the chat connection without telling the app, so open a new one.
  chat.closeConnect()
  restoreLoginAndChat()
  if (store.timerflag) openPendingDeepLink()
}

/**
 * Opens the page, website or mini program that a notification links to. The payload is either the link itself or a JSON
 * object that contains the link as `page`.
 */
export function openNotificationTarget(payload: string) {
  let message: { page?: unknown } | null
  try {
    message = JSON.parse(payload) as { page?: unknown } | null
  } catch {
    // The payload isn't JSON, so it has to be the link itself.
    if (isSafeNavigationTarget(payload)) openLink(payload)
    return
  }
  const link = message?.page
  if (typeof link !== 'string' || !link || !isSafeNavigationTarget(link)) return
  setTimeout(() => openLink(link), linkDelay)
}

/**
 * Opens the link of a notification. If it links to a chat that is already open, only reloads the chat, because a
 * second copy of the chat would hide the message that the user is typing.
 */
function openLink(link: string) {
  if (isChatUrl(link)) void openOrRefetchPage(link)
  else $navTo(link)
}
const isChatUrl = (link: string): link is `/${string}` => link.startsWith('/pages/infomation/HM-chat')

/** Saves the phone's id for push notifications in the store, as soon as the push service has assigned one. */
function savePushIdWhenAvailable() {
  const timer = setInterval(() => {
    const id = getPushClientId()
    // The text "null" also means that there is no id yet.
    if (!id || id === 'null') return
    clearInterval(timer)
    store.setCid(id)
  }, 1000)
}

/** Opens the page for a deep link with which another app has opened this app. Does nothing if there is no new link. */
export function openPendingDeepLink() {
  setTimeout(async () => {
    const link = await consumeDeepLink()
    // The link has the format `scheme://key=value`.
    const [, key, value = ''] = /:\/\/([^=]*)=([^=]*)/.exec(link) ?? []
    // An external app that scans the RFID chips of cattle sends the chip number as `chipnub`.
    if (key === 'chipnub') void push('pages/buysellcattle/cardindex', { cardId: value })
    // `wuliuorder` (freight order) opens the page where drivers take orders.
    if (key === 'wuliuorder') void push('pages/my/driverorder/driverorderJD')
  }, linkDelay)
}

/**
 * Updates the phone's location if the user has already granted the permission. Otherwise, the first page that needs the
 * location asks for the permission.
 */
async function updateLocationIfPermitted() {
  const permission = await getPermissionState('location')
  if (permission === 'granted') await $getLocation()
}

async function offerRetryIfOffline() {
  if (await isOnline()) return
  const content = '网络异常,请检查网络是否连接正常再重启软件'
  const wantsRetry = await showConfirm({ title: '提示', content })
  // The message suggests restarting the app, but resending the failed requests is enough, and the open pages stay open.
  if (wantsRetry) retryFailedRequests()
}

/**
 * Asks the user to turn on notifications, unless they are already on. On Android, the app never asks again after the
 * user has declined.
 */
async function askToEnableNotifications() {
  const hasDeclinedBefore = storage.get('tongzhiquanxian')
  if (hasDeclinedBefore) return
  const isPermitted = await requestNotificationPermission()
  if (isPermitted) return

  const content = '您还没有开启通知权限，无法接受到消息通知，请前往设置！'
  const wantsSettings = await askYesNo({
    title: '通知权限开启提醒',
    content,
    confirmText: '去设置',
    cancelText: '取消',
  })
  if (wantsSettings) void openNotificationSettings()
  // `wantsSettings` is undefined if the dialog was closed without an answer, for example by leaving the page.
  const hasDeclined = wantsSettings === false
  if (hasDeclined && system === 'android') storage.set('tongzhiquanxian', true)
}
