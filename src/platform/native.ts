/** What the page finds when it runs packed on a phone; a plain browser has nothing of the kind. */
interface Bridge {
  getPlatform?: () => string
}

const bridge = (globalThis as { Capacitor?: Bridge }).Capacitor

export const system = (bridge?.getPlatform?.() ?? 'web') as 'android' | 'ios' | 'web'
export const isNative = system !== 'web'

export interface Place {
  name: string
  address: string
  longitude: number
  latitude: number
}

export type Permission = 'camera' | 'album' | 'location' | 'phone'

/**
 * The services for which the app brings its own native side, as the plugin `PhoneServices`. Each
 * call gets one record and answers one.
 */
export interface PhoneServices {
  addressOf(point: { longitude: number; latitude: number }): Promise<Record<string, string>>
  pickPlace(): Promise<{ place?: Place }>
  saveToAlbum(file: { data: string; name: string }): Promise<void>
  openDocument(file: { address: string }): Promise<void>
  recordVideo(how: { seconds: number; camera: 'back' | 'front'; compressed: boolean }): Promise<{ address?: string }>

  weChatLogin(): Promise<{ user?: WeChatUser }>
  openMiniProgram(program: { account: string; path: string }): Promise<void>
  /** Rejects with the code UNAVAILABLE on a phone without WeChat. */
  openCustomerChat(chat: { corporation: string; address: string }): Promise<void>
  shareToWeChat(content: {
    to: 'chat' | 'moments' | 'favourites'
    /** Without title and address the picture alone is shared. */
    title?: string
    text?: string
    url?: string
    picture?: string
  }): Promise<void>
  weChatPay(order: object): Promise<{ paid: boolean; reason?: string }>
  alipay(order: { order: unknown }): Promise<{ paid: boolean; reason?: string }>

  setBadge(badge: { number: number }): Promise<void>
  openSettings(which: { page: 'app' | 'notifications' }): Promise<void>
  lockPortrait(): Promise<void>
  /** Downloads an installer and hands it to the system; gives back the download's HTTP status. */
  install(file: { address: string }): Promise<{ status: number }>
  /** Asks for a permission while a box at the top of the screen says why. */
  askPermission(which: {
    name: string
    title: string
    content: string
  }): Promise<{ result: 'granted' | 'denied' | 'never' }>

  /** Whether the app may read the position while it is in the back, and isn't stopped there to save battery. */
  trackingRights(): Promise<{ always: boolean; battery: boolean }>
  /** Asks the user to let the app run in the back whatever the battery. */
  askForBattery(): Promise<void>
}

export interface WeChatUser {
  openid: string
  unionId?: string
  nickName?: string
  image?: string
}

type Service = keyof PhoneServices

let services: Promise<{ plugin: PhoneServices }> | undefined

/** Calls the native side: `await phone('setBadge', { number: 0 })`. */
export async function phone<S extends Service>(
  service: S,
  ...[options]: Parameters<PhoneServices[S]>
): Promise<Awaited<ReturnType<PhoneServices[S]>>> {
  // The plugin alone would pass for a promise: it answers to every name, `then` too.
  services ??= import('@capacitor/core').then(({ registerPlugin }) => ({ plugin: registerPlugin('PhoneServices') }))
  const { plugin } = await services
  return (plugin[service] as (options: unknown) => Promise<any>)(options)
}
