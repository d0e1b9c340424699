import { openSettings } from './app'
import { isNative } from './native'
import { lumaro, isPhoneMocked, withMock } from './mockPhone'

/** A message that arrived while the app runs. */
export interface PushMessage {
  title?: string
  content?: string
  /** Where a tap on it leads. */
  path?: string
}

type Tapped = (payload: string, notice?: string | number) => void
const taps = new Set<Tapped>()
const arrivals = new Set<(message: PushMessage) => void>()

/**
 * A notice was tapped; gives its payload, and which one it was: many lead to the same page. Until the app listens, the
 * phone keeps the one that has started it.
 */
export function onPushTap(listener: Tapped) {
  taps.add(listener)
  if (isNative) register().catch(console.info)
}
export const onPushReceive = (listener: (message: PushMessage) => void) => void arrivals.add(listener)

const tapped: Tapped = (...notice) => taps.forEach((listener) => listener(...notice))
const arrived = (message: PushMessage) => arrivals.forEach((listener) => listener(message))

let clientId: string | undefined

/** A message names its target as a text, or in a record, which may lie in `payload`. */
function payloadOf(data?: { payload?: unknown } | null): string {
  const payload = (data?.payload ?? data ?? {}) as string | { path?: string }
  return typeof payload === 'string' ? payload : (payload.path ?? JSON.stringify(payload))
}

async function register() {
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([
    import('@capacitor/push-notifications'),
    import('@capacitor/local-notifications'),
  ])
  await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
    tapped(payloadOf(notification.extra), notification.id),
  )
  // Not every phone gets messages; there it ends here.
  await PushNotifications.addListener('registration', ({ value }) => (clientId = value))
  await PushNotifications.addListener('pushNotificationReceived', ({ title, body, data }) =>
    arrived({ title: title ?? data?.title, content: body, path: payloadOf(data) }),
  )
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    tapped(payloadOf(notification.data), notification.id),
  )
  await PushNotifications.register()
}

if (isPhoneMocked) {
  clientId = 'browser'
  Object.assign(lumaro, {
    /** A message arrives, or its notice is tapped: `lumaro.push({ title: '…' })`, `lumaro.tapPush('/pages/…')`. */
    push: arrived,
    tapPush: tapped,
  })
}

/** This phone's id at the push service, once it is known. A browser has none. */
export const getPushClientId = () => clientId

/** Shows a notice of the app's own, with a tap like that on a message. */
export async function showNotification({ title = '', content = '', path = '' }: PushMessage) {
  if (!isNative) {
    return withMock('notification', { title, content, path }, async () => {
      const { showNotify } = await import('./lazyVant')
      const colours = { color: 'var(--ink)', background: 'var(--card)' }
      const message = `${title}\n${content}`
      showNotify({ message, ...colours, className: 'lm-card', teleport: '#frame', onClick: () => tapped(path) })
      return undefined
    })
  }
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  const id = Date.now() % 2_147_483_647
  // Otherwise Android would open its settings for alarms, which nothing here needs.
  const notice = { id, title, body: content, extra: { payload: path }, isExactNotification: false }
  await LocalNotifications.schedule({ notifications: [notice] })
  return undefined
}

/** The number on the app's icon. Without the right to it the iPhone would ask, before it was told why. */
export async function setBadge(number: number) {
  if (!isNative) return withMock('badge', number, () => undefined)
  const { Badge } = await import('@capawesome/capacitor-badge')
  if ((await Badge.checkPermissions()).display !== 'granted') return undefined
  // Not every home screen can show one.
  return void (await Badge.set({ count: number }).catch(console.info))
}

/** Whether the app may show notices. A phone that was never asked asks its user now. */
export async function requestNotificationPermission() {
  if (!isNative) return true
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  return (await LocalNotifications.requestPermissions()).display === 'granted'
}

export const openNotificationSettings = () => openSettings('notifications')
