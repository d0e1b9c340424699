import { showConfirm } from '@/common/feedback'
import { storage } from '@/common/storage'
import { isRepeatedLaunch } from '@/runtime/repeatedLaunch'
import { isNative, system } from './native'
import { lumaro, withMock } from './mockPhone'

export { isNative, system }

/** The link with which another app opened this one, until it is used. */
let argument = ''
lumaro.launch = (link: string) => void (argument = link)

async function learnArgument() {
  const { App } = await import('@capacitor/app')
  let links = 0
  await App.addListener('appUrlOpen', ({ url }) => {
    links++
    argument = url
  })
  // The phone has told of the link that has started the app, and behind it of the one that has opened it anew, if any.
  const last = await App.getLaunchUrl()
  // An iPhone tells of each only once, and goes on naming the last one here.
  if (system !== 'android') return
  const isOld = isRepeatedLaunch(last?.url)
  if (isOld && links < 2) argument = ''
}
let learned: Promise<unknown> | undefined

/** A slow phone takes its time to say with which link it has started the app. */
export async function takeDeepLink() {
  if (isNative) await (learned ??= learnArgument().catch(console.info))
  const link = argument
  argument = ''
  return link
}

const whenVisible = (state: DocumentVisibilityState, listener: () => void) =>
  document.addEventListener('visibilitychange', () => document.visibilityState === state && listener())

/** The app comes to the front again. */
export const onAppShow = (listener: () => void) => whenVisible('visible', listener)
export const onAppHide = (listener: () => void) => whenVisible('hidden', listener)

/** Android's back key. */
export async function onBackButton(listener: () => void) {
  if (system === 'android') await (await import('@capacitor/app')).App.addListener('backButton', listener)
}

/** Its user has closed the app himself: he doesn't want the page back that was on top. */
export let hasQuit = false

/**
 * Closes the app where the phone lets apps do so; false elsewhere. While a driver's way is recorded, which would end, the
 * app only goes to the back, and it is false, too.
 */
export async function quitApp() {
  if (!isNative || system !== 'android') return false
  const [{ App }, { isTracking }] = await Promise.all([import('@capacitor/app'), import('./tracking')])
  if (isTracking()) {
    await App.minimizeApp()
    return false
  }
  hasQuit = true
  // The same link leads anew then, and Android forgets what its album has told last.
  storage.remove('startedBy', 'choosing')
  await App.exitApp()
  return true
}

/** The version of the installed app; a browser always has the newest. */
export async function getAppVersion(): Promise<string> {
  if (!isNative) return ''
  return (await (await import('@capacitor/app')).App.getInfo()).version
}

export async function isOnline() {
  if (!isNative) return navigator.onLine
  return (await (await import('@capacitor/network')).Network.getStatus()).connected
}

/** The phone's settings for this app, or only for its notices. */
export async function openSettings(which: 'app' | 'notifications' = 'app') {
  if (!isNative) return
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  const of = {
    app: { optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App },
    notifications: { optionAndroid: AndroidSettings.AppNotification, optionIOS: IOSSettings.AppNotification },
  }
  await NativeSettings.open(of[which])
}

function openTab(address: string) {
  // With "noopener" it wouldn't tell whether anything opened.
  const tab = window.open(address, '_blank')
  if (tab) tab.opener = null
  return Boolean(tab)
}

/** Opens an address outside the app, in the phone's browser. */
export const openInBrowser = (address: string) =>
  withMock('openInBrowser', address, async () => {
    // Browsers open nothing when the last tap is too long ago, and the user has to give another.
    if (isNative) await (await import('@capacitor/inappbrowser')).InAppBrowser.openInExternalBrowser({ url: address })
    else if (!openTab(address) && (await showConfirm({ content: '在新窗口打开网页？', confirmText: '打开' })))
      openTab(address)
    return undefined
  })

/** Android's web views reach behind the clock from this version on; older ones start below a light strip. */
const edgeToEdge = 140
const chrome = Number(/Chrome\/(\d+)/.exec(globalThis.navigator?.userAgent ?? '')?.[1])

/** Clock and battery at the top of the screen, dark or white whatever the phone's own theme. */
export async function setStatusBarTextColor(signs: 'dark' | 'white') {
  if (!isNative) return
  const { SystemBars, SystemBarsStyle, SystemBarType } = await import('@capacitor/core')
  const white = signs === 'white' && (system === 'ios' || chrome >= edgeToEdge)
  await SystemBars.setStyle({
    style: white ? SystemBarsStyle.Dark : SystemBarsStyle.Light,
    bar: SystemBarType.StatusBar,
  })
}

/** Hides clock and battery, or shows them again. */
export async function setStatusBarVisible(shown: boolean) {
  if (!isNative) return
  const { SystemBars, SystemBarType } = await import('@capacitor/core')
  await SystemBars[shown ? 'show' : 'hide']({ bar: SystemBarType.StatusBar })
}

/** The bar that iOS puts above the keyboard. The plugin hides it until it is told otherwise. */
export async function setAccessoryBarVisible(isVisible: boolean) {
  if (system === 'ios') await (await import('@capacitor/keyboard')).Keyboard.setAccessoryBarVisible({ isVisible })
}
