import { isNative } from '@/platform/native'

/** Hides the phone's status bar, or shows it again. A browser has none. */
export async function fullScreen(on: boolean) {
  if (!isNative) return
  const { StatusBar } = await import('@capacitor/status-bar')
  await (on ? StatusBar.hide() : StatusBar.show())
}
