import { showConfirm } from '@/common/feedback'
import { storage } from '@/common/storage'
import { isRepeatedLaunch, rememberLaunchLink } from '@/runtime/repeatedLaunch'
import { lumaro, withMock } from './mockPhone'
import { isNative, system } from './native'

export { isNative, system }

/** The link from another app that opened this app. Kept until `consumeDeepLink` returns it. */
let deepLink = ''
lumaro.launch = (link: string) => void (deepLink = link)

async function listenForDeepLinks() {
  const { App } = await import('@capacitor/app')
  let receivedLinks = 0
  await App.addListener('appUrlOpen', ({ url }) => {
    receivedLinks++
    deepLink = url
  })
  // When `getLaunchUrl` returns, the listener has already received the link that started the app.
  const launchLink = await App.getLaunchUrl()
  // When Android restarts the app, it sends the previous link again, which must be ignored. iPhones don't do that, and
  // their `getLaunchUrl` always returns the last link, so it can't tell whether the link is new.
  if (system !== 'android') return
  const isRepeated = isRepeatedLaunch(launchLink?.url)
  rememberLaunchLink(launchLink?.url)
  const hasNewerLink = receivedLinks > 1
  if (isRepeated && !hasNewerLink) deepLink = ''
}
let deepLinkListening: Promise<unknown> | undefined

/**
 * Returns the link that another app used to open this app, or an empty string if there is none. Returns each link only
 * once. Slow phones report the link some time after the app has started, so this function waits for it.
 */
export async function consumeDeepLink() {
  if (isNative) {
    deepLinkListening ??= listenForDeepLinks().catch(console.info)
    await deepLinkListening
  }
  const link = deepLink
  deepLink = ''
  return link
}

function onVisibilityChange(state: DocumentVisibilityState, listener: () => void) {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === state) listener()
  })
}

/** Calls the listener whenever the app returns from the background. */
export const onAppShow = (listener: () => void) => onVisibilityChange('visible', listener)
/** Calls the listener whenever the app goes to the background. */
export const onAppHide = (listener: () => void) => onVisibilityChange('hidden', listener)

/** Calls the listener when the user presses Android's back button. */
export async function onBackButton(listener: () => void) {
  if (system !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', listener)
}

/** Whether `quitApp` has closed the app. If so, the next start doesn't restore the page on which the user quit. */
export let hasQuit = false

/**
 * Closes the app on Android. Other phones don't let an app close itself. Returns whether the app is closing.
 *
 * While a driver's route is being recorded, the app only goes to the background, because closing it would end the
 * recording.
 */
export async function quitApp() {
  if (!isNative || system !== 'android') return false
  const [{ App }, { isTrackingRoute }] = await Promise.all([import('@capacitor/app'), import('./tracking')])
  if (isTrackingRoute()) {
    await App.minimizeApp()
    return false
  }
  hasQuit = true
  // `startedBy` is the link that started the app. Forget it, so that the same link can open its page again. `choosing`
  // marks the camera plugin as stuck. Closing the app repairs the plugin, as explained at `wasAlbumInterrupted`.
  storage.remove('startedBy', 'choosing')
  await App.exitApp()
  return true
}

/** Returns the version of the installed app, or an empty string in a browser, which always has the latest version. */
export async function getAppVersion(): Promise<string> {
  if (!isNative) return ''
  const { App } = await import('@capacitor/app')
  const { version } = await App.getInfo()
  return version
}

export async function isOnline() {
  if (!isNative) return navigator.onLine
  const { Network } = await import('@capacitor/network')
  const { connected } = await Network.getStatus()
  return connected
}

/** Opens a URL in a new browser tab. Returns false if the browser has blocked the tab. */
function openBrowserTab(url: string) {
  // Don't pass "noopener" to `window.open`, because it would then return null even if the tab has opened. Instead,
  // remove the new website's access to the app afterwards.
  const tab = window.open(url, '_blank')
  if (tab) tab.opener = null
  return Boolean(tab)
}

/** Opens a URL outside the app, in the phone's browser. */
export async function openInBrowser(url: string) {
  return withMock('openInBrowser', url, async () => {
    if (isNative) {
      const { InAppBrowser } = await import('@capacitor/inappbrowser')
      await InAppBrowser.openInExternalBrowser({ url })
      return undefined
    }
    if (openBrowserTab(url)) return undefined
    // Browsers block new windows unless the user has just tapped something. So show a button that opens the window.
    if (await showConfirm({ content: '在新窗口打开网页？', confirmText: '打开' })) openBrowserTab(url)
    return undefined
  })
}

/**
 * The first Chrome version whose web view extends behind Android's status bar. In older versions, the status bar has a
 * light background.
 */
const edgeToEdgeVersion = 140
const chromeVersion = Number(/Chrome\/(\d+)/.exec(globalThis.navigator?.userAgent ?? '')?.[1])

/** Sets the colour of the clock and the icons in the phone's status bar, regardless of the phone's own theme. */
export async function setStatusBarTextColor(color: 'dark' | 'white') {
  if (!isNative) return
  const { SystemBars, SystemBarsStyle, SystemBarType } = await import('@capacitor/core')
  // White text would be invisible on the light status bar of older Android phones.
  const isWhite = color === 'white' && (system === 'ios' || chromeVersion >= edgeToEdgeVersion)
  await SystemBars.setStyle({
    // These styles name the background, so `Dark` means white text.
    style: isWhite ? SystemBarsStyle.Dark : SystemBarsStyle.Light,
    bar: SystemBarType.StatusBar,
  })
}

/** Shows or hides the phone's status bar with its clock and icons. */
export async function setStatusBarVisible(isVisible: boolean) {
  if (!isNative) return
  const { SystemBars, SystemBarType } = await import('@capacitor/core')
  const statusBar = { bar: SystemBarType.StatusBar }
  if (isVisible) await SystemBars.show(statusBar)
  else await SystemBars.hide(statusBar)
}

/** Shows or hides the extra bar above the keyboard on iPhones. The keyboard plugin hides it by default. */
export async function setKeyboardAccessoryBarVisible(isVisible: boolean) {
  if (system !== 'ios') return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible })
}
