import { Capacitor } from '@capacitor/core'
import { StatusBar } from '@capacitor/status-bar'

/** Hides the phone's status bar, or shows it again. A browser has none. */
export const fullScreen = (on: boolean) =>
  Capacitor.isNativePlatform() ? (on ? StatusBar.hide() : StatusBar.show()) : undefined
