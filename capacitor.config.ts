import type { CapacitorConfig } from '@capacitor/cli'

/** The packed app. What the local server does in the browser, the real ones do here: see the README. */
const config: CapacitorConfig = {
  appId: process.env.APP_ID ?? 'com.lumaro.app',
  appName: 'Lumaro',
  webDir: 'dist',
  plugins: {
    // Requests leave from the phone itself, which no server has to allow first.
    CapacitorHttp: { enabled: true },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
}

export default config
