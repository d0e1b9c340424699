import { showConfirm } from '@/common/feedback'
import { storage } from '@/common/storage'
import { isRepeatedLaunch } from '@/runtime/repeatedLaunch'
import { isNative, system } from './native'
import { lumaro, withMock } from './mockPhone'

export { isNative, system }

/** The link with which another app has opened this one, until `takeDeepLink` returns it. */
let deepLink = ''
lumaro.launch = (link: string) => void (deepLink = link)

async function listenForDeepLinks() {
  const { App } = await import('@capacitor/app')
  let linkCount = 0
  await App.addListener('appUrlOpen', ({ url }) => {
    linkCount++
    deepLink = url
  })
  // When this call returns, the listener has received the link that started the app. If another link has reopened the
  // app since, the listener has received that one as well.
  const launchLink = await App.getLaunchUrl()
  // An iPhone passes each link to the listener only once. `getLaunchUrl` keeps returning the last
  // link there, so ignore its result.
  if (system !== 'android') return
  const isRepeated = isRepeatedLaunch(launchLink?.url)
  if (isRepeated && linkCount < 2) deepLink = ''
}
let listening: Promise<unknown> | undefined

/**
 * Returns the link with which another app has opened this one, or an empty string if there is none. Each link is
 * returned only once. Waits for slow phones, which report the link some time after the start.
 */
export async function takeDeepLink() {
  if (isNative) await (listening ??= listenForDeepLinks().catch(console.info))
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

/** The user has closed the app with `quitApp`, so the page that was on top shouldn't be restored. */
export let hasQuit = false

/**
 * Closes the app if the phone allows it. Returns whether the app is closing.
 *
 * While a driver's route is being recorded, the app only goes to the background, because
 * closing it would end the recording.
 */
export async function quitApp() {
  if (!isNative || system !== 'android') return false
  const [{ App }, { isTrackingRoute }] = await Promise.all([import('@capacitor/app'), import('./tracking')])
  if (isTrackingRoute()) {
    await App.minimizeApp()
    return false
  }
  hasQuit = true
  // Forget the link that started the app, so that it counts as new if another app uses it again. Closing the app also
  // resets the camera plugin, see `wasAlbumInterrupted`.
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

/** Opens the phone's settings for this app, or only those for its notifications. */
export async function openPhoneSettings(section: 'app' | 'notifications' = 'app') {
  if (!isNative) return
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  const options = {
    app: { optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App },
    notifications: { optionAndroid: AndroidSettings.AppNotification, optionIOS: IOSSettings.AppNotification },
  }
  await NativeSettings.open(options[section])
}

/** Opens a URL in a new browser tab. Returns false if the browser has blocked the tab. */
function openBrowserTab(url: string) {
  // With the option "noopener", `window.open` wouldn't tell whether the tab has opened.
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
    // Browsers only open a tab right after a tap. If the last tap was too long ago, ask a question to get another tap.
    if (openBrowserTab(url)) return undefined
    if (await showConfirm({ content: '在新窗口打开网页？', confirmText: '打开' })) openBrowserTab(url)
    return undefined
  })
}

/**
 * From this Chrome version on, Android's web view reaches behind the status bar. With older versions, the
 * status bar has a light background.
 */
const edgeToEdgeVersion = 140
const chromeVersion = Number(/Chrome\/(\d+)/.exec(globalThis.navigator?.userAgent ?? '')?.[1])

/** Sets the colour of the clock and the icons in the phone's status bar, regardless of the phone's own theme. */
export async function setStatusBarTextColor(color: 'dark' | 'white') {
  if (!isNative) return
  const { SystemBars, SystemBarsStyle, SystemBarType } = await import('@capacitor/core')
  // White text would be invisible on the light background of older Androids.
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
  await SystemBars[isVisible ? 'show' : 'hide']({ bar: SystemBarType.StatusBar })
}

/** Shows or hides the extra bar above the keyboard on iPhones. The keyboard plugin hides it by default. */
export async function setAccessoryBarVisible(isVisible: boolean) {
  if (system !== 'ios') return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible })
}
