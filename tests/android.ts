import { readFileSync } from 'node:fs'
import type { Phone } from './browser.ts'

/** A call from the app to one of the phone's plugins. */
interface PluginCall {
  callbackId: string
  pluginId: string
  methodName: string
  options?: Record<string, unknown>
}

/** Reply of a plugin method: a result, an error, or `never` to keep the call pending. */
type PluginReply = object | { error: string; code?: string } | 'never'

/** A town 12 km from the mocked phone, as the phone's address service returns it. */
export const shiqiaoTown = {
  longitude: 106.67,
  latitude: 29.6,
  countryName: '中国',
  administrativeArea: '重庆市',
  locality: '重庆市',
  subLocality: '青禾县',
  areasOfInterest: ['石桥镇'],
}

/** Parameters of a call to the phone's encrypted storage. */
interface StoredSecret {
  prefixedKey: string
  data: string
}

/**
 * Mocks the native side of the Android app: the phone's plugins, and the bridge through which the app calls them. This
 * function runs in the page before the app starts.
 */
function createMockAndroid(bridgeCode: string) {
  const success = {}
  const granted = { location: 'granted', coarseLocation: 'granted', camera: 'granted', photos: 'granted' }
  const notificationsGranted = { display: 'granted' }
  const secrets = new Map<string, string>()
  /** The reply of each plugin method. Tests can change it with `setPluginReply`. */
  const plugins: Record<string, Record<string, PluginReply | ((secret: StoredSecret) => object)>> = {
    App: {
      addListener: success,
      removeListener: success,
      exitApp: success,
      minimizeApp: success,
      getLaunchUrl: success,
      getInfo: success,
    },
    SystemBars: { setStyle: success, show: success, hide: success },
    Network: { getStatus: { connected: true } },
    LocalNotifications: {
      requestPermissions: notificationsGranted,
      checkPermissions: notificationsGranted,
      addListener: success,
    },
    PushNotifications: { register: success, addListener: success },
    Badge: { checkPermissions: notificationsGranted, set: success },
    Geolocation: {
      checkPermissions: granted,
      requestPermissions: granted,
      getCurrentPosition: { coords: { longitude: 106.55, latitude: 29.56 } },
    },
    BackgroundGeolocation: { start: 'never', stop: success },
    BatteryOptimization: {
      isBatteryOptimizationEnabled: { enabled: false },
      requestIgnoreBatteryOptimization: success,
    },
    NativeGeocoder: {
      reverseGeocode: { error: 'Cannot get an address.' },
      forwardGeocode: { error: 'Cannot find a location.' },
    },
    Camera: { checkPermissions: granted, getPhoto: 'never', recordVideo: 'never' },
    Media: { createAlbum: success, getAlbumsPath: { path: '/media/app' }, savePhoto: { filePath: '/media/app/1.jpg' } },
    Filesystem: { downloadFile: { path: '/cache/document' }, addListener: success, removeListener: success },
    FileOpener: { open: success },
    InAppBrowser: { addListener: success, removeListener: success, openInWebView: success, close: success },
    NativeSettings: { open: success },
    SecureStorage: {
      internalGetPrefixedKeys: () => ({ keys: [...secrets.keys()] }),
      internalGetItem: ({ prefixedKey }) => ({ data: secrets.get(prefixedKey) ?? null }),
      internalSetItem: ({ prefixedKey, data }) => secrets.set(prefixedKey, data) && success,
      internalRemoveItem: ({ prefixedKey }) => ({ success: secrets.delete(prefixedKey) }),
    },
    CapacitorWechat: {
      isInstalled: { installed: true },
      sendPaymentRequest: 'never',
      openMiniProgram: 'never',
      share: 'never',
    },
  }

  const listeners: Record<string, PluginCall> = {}
  const queuedEvents: [name: string, data: object][] = []
  const calls: PluginCall[] = []
  const pendingCalls = new Set<PluginCall>()

  const androidBridge = {
    /** The app replaces this function to receive replies and events. */
    onmessage: (() => {}) as (message: { data: string }) => void,
    /** The app calls this function to call a plugin. */
    postMessage(json: string) {
      const call = JSON.parse(json) as PluginCall
      calls.push(call)
      const eventName = call.options?.eventName
      if (!eventName) return replyTo(call)
      listeners[String(eventName)] = call
      for (const [name, data] of queuedEvents) {
        if (name === eventName) setTimeout(() => sendToListener(call, data))
      }
    },
  }
  const sendToApp = (call: PluginCall, message: object) =>
    androidBridge.onmessage({ data: JSON.stringify({ ...call, ...message }) })
  /** Sends an event to a listener. `save` keeps the listener registered, so that it can receive more events. */
  const sendToListener = (listener: PluginCall, data: object) =>
    sendToApp(listener, { save: true, success: true, data })

  function replyTo(call: PluginCall) {
    const mock = plugins[call.pluginId]?.[call.methodName]
    const result = typeof mock === 'function' ? mock(call.options as unknown as StoredSecret) : mock
    if (result === 'never') {
      pendingCalls.add(call)
      return
    }
    pendingCalls.delete(call)
    const { error, code } = result as { error?: string; code?: string }
    const reply = error ? { success: false, error: { message: error, code } } : { success: true, data: result }
    setTimeout(() => sendToApp(call, reply))
  }

  // These methods can reply several times. All others return a promise.
  const callbackMethods = ['addListener', 'start']
  /** Tells the app which plugins and methods the phone has. */
  const pluginHeaders = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: Object.keys(methods).map((method) => ({
      name: method,
      rtype: callbackMethods.includes(method) ? 'callback' : 'promise',
    })),
  }))

  const mockAndroid = {
    calls,
    /** Sends an event to the app. Returns false if the app isn't listening for it yet. */
    sendEvent([eventName, data]: [string, object]) {
      const listener = listeners[eventName]
      if (listener) sendToListener(listener, data)
      return eventName in listeners
    },
    /** Sends an event as soon as the app listens for it. */
    queueEvent: (eventName: string, data: object) => void queuedEvents.push([eventName, data]),
    /** Presses the back key. Until the app listens for this key, the web view goes back in its own history. */
    pressBack() {
      const isHandledByApp = mockAndroid.sendEvent(['backButton', {}])
      if (!isHandledByApp) history.back()
    },
    /** Changes the reply of a plugin method. Pending calls of this method get the new reply as well. */
    setPluginReply(pluginName: string, methodName: string, reply: PluginReply) {
      plugins[pluginName]![methodName] = reply
      for (const call of pendingCalls) {
        if (call.pluginId === pluginName && call.methodName === methodName) replyTo(call)
      }
    },
  }
  Object.assign(window, { Capacitor: { PluginHeaders: pluginHeaders }, androidBridge, mockAndroid })
  new Function(bridgeCode).call(window)
  return mockAndroid
}

export type MockAndroid = ReturnType<typeof createMockAndroid>

declare global {
  /** The mocked Android phone. It only exists in the page, so use it only in functions that run there. */
  var mockAndroid: MockAndroid
}

/**
 * Makes the app believe that it's running on an Android phone, and returns functions that control this phone. Call it
 * before the app starts.
 */
export async function simulateAndroid({ page }: Phone) {
  const bridgeFile = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'
  await page.addInitScript(createMockAndroid, readFileSync(bridgeFile, 'utf8'))

  /** Sends an event to the app, once the app listens for it. */
  const sendEvent = (eventName: string, data = {}) =>
    page.waitForFunction((event) => mockAndroid.sendEvent(event), [eventName, data] as [string, object])

  const setVisibility = (state: DocumentVisibilityState) =>
    page.evaluate((newState) => {
      Object.defineProperty(document, 'visibilityState', { value: newState, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)

  return {
    sendEvent,
    pressBack: () => sendEvent('backButton'),
    /** Returns the parameters of all calls to a plugin method, such as "Media.savePhoto". */
    getCallParams: (method: string) =>
      page.evaluate(
        (wantedMethod) =>
          mockAndroid.calls
            .filter(({ pluginId, methodName }) => `${pluginId}.${methodName}` === wantedMethod)
            .map(({ options }) => options),
        method,
      ),
    /** Returns the names of all plugin methods that the app has called, such as "App.exitApp". */
    getCalledMethods: () =>
      page.evaluate(() => mockAndroid.calls.map(({ pluginId, methodName }) => `${pluginId}.${methodName}`)),
    /** Changes the reply of a plugin method. Pending calls of this method get the new reply as well. */
    setPluginReply: (pluginName: string, methodName: string, reply: PluginReply) =>
      page.evaluate((change) => mockAndroid.setPluginReply(...change), [pluginName, methodName, reply] as const),
    /** Sends the app to the background, as if the user had switched to another app. */
    switchToOtherApp: () => setVisibility('hidden'),
    /** Returns to the app from the background. */
    switchBack: () => setVisibility('visible'),
  }
}
