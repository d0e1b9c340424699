interface CapacitorGlobal {
  getPlatform?: () => string
}

/** Undefined in browsers. Capacitor only adds this object to the phone app. */
const { Capacitor } = globalThis as { Capacitor?: CapacitorGlobal }
const platform = Capacitor?.getPlatform?.() ?? 'web'

/** The phone's operating system, or 'web' in an ordinary browser. */
export const system = platform as 'android' | 'ios' | 'web'
/** Whether this is the phone app, and not the web build in a browser. */
export const isNative = system !== 'web'
