/** Capacitor adds this object to the web view of the phone app. In an ordinary browser it doesn't exist. */
interface Bridge {
  getPlatform?: () => string
}

const bridge = (globalThis as { Capacitor?: Bridge }).Capacitor

export const system = (bridge?.getPlatform?.() ?? 'web') as 'android' | 'ios' | 'web'
/** Whether this is the phone app, and not the web build in a browser. */
export const isNative = system !== 'web'
