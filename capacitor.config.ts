import { existsSync, readFileSync } from 'node:fs'
import type { CapacitorConfig } from '@capacitor/cli'

const settingsFile = '.env.production.local'
if (existsSync(settingsFile)) process.loadEnvFile(settingsFile)
const { APP_ID, VITE_WECHAT_APP, WECHAT_LINK } = process.env

/** Without this file from Firebase, Android would close the app as soon as it registers for push notifications. */
const canReceivePushNotifications = existsSync('android/app/google-services.json')

const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object }
const pluginsWithoutPush = Object.keys(dependencies).filter(
  (name) => /cap(acitor|awesome|go)/.test(name) && !name.includes('push'),
)

/** Capacitor's settings for the Android and iPhone apps. The README explains how to build these apps. */
const config: CapacitorConfig = {
  appId: APP_ID ?? 'com.lumaro.app',
  appName: 'Lumaro',
  webDir: 'dist',
  zoomEnabled: true,
  android: {
    // With the newer bridge, the app no longer receives locations after five minutes in the background.
    useLegacyBridge: true,
    // Old server records contain image URLs without encryption, which start with "http:".
    allowMixedContent: true,
    // With undefined, Capacitor includes all plugins.
    includePlugins: canReceivePushNotifications ? undefined : pluginsWithoutPush,
  },
  plugins: {
    // Pages extend behind the status bar and Android's navigation bar. `LIGHT` gives both bars dark icons, because the
    // app has no dark mode.
    SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Send requests from native code. The web view would block requests to servers that don't explicitly allow the app
    // (CORS).
    CapacitorHttp: { enabled: true },
    // While the app is open, it shows new messages itself. Without this option, iOS would show them a second time.
    PushNotifications: { presentationOptions: [] },
    CapacitorWechat: { appId: VITE_WECHAT_APP, universalLink: WECHAT_LINK },
  },
}

export default config
