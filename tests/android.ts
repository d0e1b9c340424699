import { readFileSync } from 'node:fs'
import type { Phone } from './browser.ts'

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: { eventName?: string }
}

/** The phone's side of the packed app, which agrees to all it is asked. */
function phoneSide(bridge: string) {
  const methods = {
    App: ['addListener', 'removeListener', 'exitApp', 'getLaunchUrl', 'getInfo'],
    SystemBars: ['setStyle', 'show', 'hide'],
    Network: ['getStatus'],
    LocalNotifications: ['requestPermissions', 'checkPermissions', 'addListener'],
    PushNotifications: ['register', 'addListener'],
    Geolocation: ['checkPermissions'],
    Camera: ['checkPermissions'],
    PhoneServices: ['setBadge', 'lockPortrait', 'addressOf', 'openMiniProgram'],
  }
  const answer = { connected: true, display: 'granted', location: 'granted', camera: 'granted', photos: 'granted' }
  const listeners: Record<string, Call> = {}
  const asked: string[] = []
  const native = {
    onmessage: (() => {}) as (answer: { data: string }) => void,
    postMessage(text: string) {
      const call = JSON.parse(text) as Call
      asked.push(`${call.pluginId}.${call.methodName}`)
      if (call.options?.eventName) listeners[call.options.eventName] = call
      else setTimeout(() => native.onmessage({ data: JSON.stringify({ ...call, success: true, data: answer }) }))
    },
  }
  const headers = Object.entries(methods).map(([name, all]) => ({
    name,
    methods: all.map((method) => ({ name: method, rtype: method === 'addListener' ? 'callback' : 'promise' })),
  }))
  Object.assign(window, {
    Capacitor: { PluginHeaders: headers },
    androidBridge: native,
    asked,
    tell: (event: string) =>
      native.onmessage({ data: JSON.stringify({ ...listeners[event], save: true, success: true, data: {} }) }),
  })
  new Function(bridge).call(window)
}

/** Makes the app believe that it is packed for Android, before it starts; gives back the phone's back key. */
export async function onAndroid({ page }: Phone) {
  const file = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'
  await page.addInitScript(phoneSide, readFileSync(file, 'utf8'))
  return {
    pressBack: () => page.evaluate(() => (window as unknown as { tell: (event: string) => void }).tell('backButton')),
    /** What the app has asked the phone for, such as "App.exitApp". */
    asked: () => page.evaluate(() => (window as unknown as { asked: string[] }).asked),
  }
}
