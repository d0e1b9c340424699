import type { CapacitorConfig } from '@capacitor/cli'
import { existsSync, readFileSync } from 'node:fs'

const servers = '.env.production.local'
if (existsSync(servers)) process.loadEnvFile(servers)
const { APP_ID, VITE_WECHAT_APP, WECHAT_LINK } = process.env

/** Without the operator's account for them, Android would close the app as it starts to wait for messages. */
const hasMessages = existsSync('android/app/google-services.json')
const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object }
const quiet = Object.keys(dependencies).filter((name) => /cap(acitor|awesome|go)/.test(name) && !name.includes('push'))

/** The packed app. What the local server does in the browser, the real ones do here: see the README. */
const config: CapacitorConfig = {
  appId: APP_ID ?? 'com.lumaro.app',
  appName: 'Lumaro',
  webDir: 'dist',
  zoomEnabled: true,
  // The older bridge keeps telling where the phone is after five minutes in the back. Older records name pictures by http.
  android: { useLegacyBridge: true, allowMixedContent: true, includePlugins: hasMessages ? undefined : quiet },
  plugins: {
    // Pages reach behind the clock and Android's buttons, which stay dark: the app has no dark look.
    SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Requests leave from the phone itself, which no server has to allow first.
    CapacitorHttp: { enabled: true },
    // The app itself shows what arrives while it is in front; otherwise iOS would show it twice.
    PushNotifications: { presentationOptions: [] },
    CapacitorWechat: { appId: VITE_WECHAT_APP, universalLink: WECHAT_LINK },
  },
}

export default config
