import { readFileSync } from 'node:fs'
import type { Phone } from './browser.ts'

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options?: Record<string, unknown>
}

/** What a plugin answers: a record, a refusal, or nothing at all. */
type Answer = object | { refuses: string; code?: string } | 'never'

/** The phone's side of the packed app. Its plugins agree to all they are asked, unless a test tells them otherwise. */
function phoneSide(bridge: string) {
  const agreed = {}
  const granted = { location: 'granted', coarseLocation: 'granted', camera: 'granted', photos: 'granted' }
  const notices = { display: 'granted' }
  const secrets = new Map<string, string>()
  interface Secret {
    prefixedKey: string
    data: string
  }
  const plugins: Record<string, Record<string, Answer | ((given: Secret) => object)>> = {
    App: {
      addListener: agreed,
      removeListener: agreed,
      exitApp: agreed,
      minimizeApp: agreed,
      getLaunchUrl: agreed,
      getInfo: agreed,
    },
    SystemBars: { setStyle: agreed, show: agreed, hide: agreed },
    Network: { getStatus: { connected: true } },
    LocalNotifications: { requestPermissions: notices, checkPermissions: notices, addListener: agreed },
    PushNotifications: { register: agreed, addListener: agreed },
    Badge: { checkPermissions: notices, set: agreed },
    Geolocation: {
      checkPermissions: granted,
      requestPermissions: granted,
      getCurrentPosition: { coords: { longitude: 106.55, latitude: 29.56 } },
    },
    BackgroundGeolocation: { start: 'never', stop: agreed },
    BatteryOptimization: { isBatteryOptimizationEnabled: { enabled: false }, requestIgnoreBatteryOptimization: agreed },
    NativeGeocoder: { reverseGeocode: { refuses: 'Geocoder is not present on this device/emulator.' } },
    Camera: { checkPermissions: granted, getPhoto: 'never', recordVideo: 'never' },
    Media: { createAlbum: agreed, getAlbumsPath: { path: '/media/app' }, savePhoto: { filePath: '/media/app/1.jpg' } },
    Filesystem: { downloadFile: { path: '/cache/document' }, addListener: agreed, removeListener: agreed },
    FileOpener: { open: agreed },
    InAppBrowser: { addListener: agreed, removeListener: agreed, openInWebView: agreed, close: agreed },
    NativeSettings: { open: agreed },
    SecureStorage: {
      internalGetPrefixedKeys: () => ({ keys: [...secrets.keys()] }),
      internalGetItem: ({ prefixedKey }) => ({ data: secrets.get(prefixedKey) ?? null }),
      internalSetItem: ({ prefixedKey, data }) => secrets.set(prefixedKey, data) && agreed,
      internalRemoveItem: ({ prefixedKey }) => ({ success: secrets.delete(prefixedKey) }),
    },
    CapacitorWechat: {
      isInstalled: { installed: true },
      sendPaymentRequest: 'never',
      openMiniProgram: 'never',
      share: 'never',
    },
  }
  const listeners: Record<string, Call> = {}
  const kept: [string, object][] = []
  const calls: Call[] = []
  const waiting = new Set<Call>()
  const native = {
    onmessage: (() => {}) as (answer: { data: string }) => void,
    postMessage(text: string) {
      const call = JSON.parse(text) as Call
      calls.push(call)
      const event = call.options?.eventName
      if (!event) return settle(call)
      listeners[String(event)] = call
      for (const [name, data] of kept) {
        if (name === event) setTimeout(() => reply(call, { save: true, success: true, data }))
      }
    },
  }
  const reply = (call: Call, answer: object) => native.onmessage({ data: JSON.stringify({ ...call, ...answer }) })
  function settle(call: Call) {
    const known = plugins[call.pluginId]?.[call.methodName]
    const answer = typeof known === 'function' ? known(call.options as unknown as Secret) : known
    if (answer === 'never') return void waiting.add(call)
    waiting.delete(call)
    const { refuses, code } = answer as { refuses?: string; code?: string }
    const told = refuses ? { success: false, error: { message: refuses, code } } : { success: true, data: answer }
    setTimeout(() => reply(call, told))
  }
  const headers = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: Object.keys(methods).map((method) => ({
      name: method,
      rtype: ['addListener', 'start'].includes(method) ? 'callback' : 'promise',
    })),
  }))
  const played = {
    calls,
    /** False as long as the app doesn't listen. */
    tell([event, data]: [string, object]) {
      if (listeners[event]) reply(listeners[event], { save: true, success: true, data })
      return event in listeners
    },
    /** Tells it as soon as the app listens. */
    keep: (event: string, data: object) => void kept.push([event, data]),
    /** While the app doesn't listen, the web view goes back by itself. */
    pressBack() {
      if (!played.tell(['backButton', {}])) history.back()
    },
    answer(plugin: string, method: string, answer: Answer) {
      plugins[plugin]![method] = answer
      for (const call of waiting) if (call.pluginId === plugin && call.methodName === method) settle(call)
    },
  }
  Object.assign(window, { Capacitor: { PluginHeaders: headers }, androidBridge: native, played })
  new Function(bridge).call(window)
  return played
}

export type Played = ReturnType<typeof phoneSide>

/** Makes the app believe that it is packed for Android, before it starts. */
export async function onAndroid({ page }: Phone) {
  const file = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'
  await page.addInitScript(phoneSide, readFileSync(file, 'utf8'))

  /** What the app has handed to a method, such as "Media.savePhoto". */
  const handed = (to: string) =>
    page.evaluate(
      (to) =>
        (window as unknown as { played: Played }).played.calls
          .filter(({ pluginId, methodName }) => `${pluginId}.${methodName}` === to)
          .map(({ options }) => options),
      to,
    )
  const turn = (state: DocumentVisibilityState) =>
    page.evaluate((state) => {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  /** The phone tells the app of something, once that listens. */
  const tell = (event: string, data = {}) =>
    page.waitForFunction((what) => (window as unknown as { played: Played }).played.tell(what), [event, data] as [
      string,
      object,
    ])
  return {
    handed,
    tell,
    pressBack: () => tell('backButton'),
    /** What the app has asked the phone for, such as "App.exitApp". */
    asked: () =>
      page.evaluate(() =>
        (window as unknown as { played: Played }).played.calls.map((call) => `${call.pluginId}.${call.methodName}`),
      ),
    /** From now on the plugin answers so; who waits for it hears it at once. */
    answer: (plugin: string, method: string, answer: Answer) =>
      page.evaluate(
        ([plugin, method, answer]) => (window as unknown as { played: Played }).played.answer(plugin, method, answer),
        [plugin, method, answer] as const,
      ),
    /** Another app comes to the front. */
    leave: () => turn('hidden'),
    comeBack: () => turn('visible'),
  }
}
