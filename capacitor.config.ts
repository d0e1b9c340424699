import type { CapacitorConfig } from '@capacitor/cli'

/** The packed app. What the local server does in the browser, the real ones do here: see the README. */
const config: CapacitorConfig = {
  appId: process.env.APP_ID ?? 'com.lumaro.app',
  appName: 'Lumaro',
  webDir: 'dist',
  // The older bridge keeps telling where the phone is after five minutes in the back.
  android: { useLegacyBridge: true },
  plugins: {
    // Pages reach behind the clock and Android's buttons, which stay dark: the app has no dark look.
    SystemBars: { style: 'LIGHT', insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Requests leave from the phone itself, which no server has to allow first.
    CapacitorHttp: { enabled: true },
    // The app itself shows what arrives while it is in front; otherwise iOS would show it twice.
    PushNotifications: { presentationOptions: [] },
  },
}

export default config
