/** What the page finds when it runs packed on a phone; a plain browser has nothing of the kind. */
interface Bridge {
  getPlatform?: () => string
}

const bridge = (globalThis as { Capacitor?: Bridge }).Capacitor

export const system = (bridge?.getPlatform?.() ?? 'web') as 'android' | 'ios' | 'web'
export const isNative = system !== 'web'
