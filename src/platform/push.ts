import { lumaro, isPhoneMocked, withMock } from './mockPhone'
import { isNative } from './native'
import { openPhoneSettings } from './permission'

/** A push message that arrives while the app is running. */
export interface PushMessage {
  title?: string
  content?: string
  /** The page that opens when the user taps the message. */
  path?: string
}

type TapListener = (payload: string, notificationId?: string | number) => void
const tapListeners = new Set<TapListener>()
const messageListeners = new Set<(message: PushMessage) => void>()

/**
 * Calls the listener when the user taps a notification, even if that tap has started the app. Many notifications have
 * the same payload, so use the notification's id to tell them apart.
 */
export function onNotificationTap(listener: TapListener) {
  tapListeners.add(listener)
  if (isNative) registerForPush().catch(console.info)
}
/** Calls the listener when a push message arrives while the app is running. */
export const onPushMessage = (listener: (message: PushMessage) => void) => void messageListeners.add(listener)

function callNotificationTapListeners(payload: string, notificationId?: string | number) {
  tapListeners.forEach((listener) => listener(payload, notificationId))
}
const callPushMessageListeners = (message: PushMessage) => messageListeners.forEach((listener) => listener(message))

/** The push service's id for this phone. */
let clientId: string | undefined

/**
 * Returns the payload of a push message as text. The server sends the payload as `data` or as `data.payload`. If the
 * payload is an object with a `path`, returns only the path.
 */
function getPushPayload(data?: { payload?: unknown } | null): string {
  const payload = (data?.payload ?? data ?? {}) as string | { path?: string }
  if (typeof payload === 'string') return payload
  return payload.path ?? JSON.stringify(payload)
}

async function registerForPush() {
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([
    import('@capacitor/push-notifications'),
    import('@capacitor/local-notifications'),
  ])
  await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
    callNotificationTapListeners(getPushPayload(notification.extra), notification.id),
  )
  // On phones without a push service, the following calls fail. These phones only show the app's own notifications.
  await PushNotifications.addListener('registration', ({ value }) => (clientId = value))
  await PushNotifications.addListener('pushNotificationReceived', ({ title, body, data }) =>
    callPushMessageListeners({ title: title ?? data?.title, content: body, path: getPushPayload(data) }),
  )
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    callNotificationTapListeners(getPushPayload(notification.data), notification.id),
  )
  await PushNotifications.register()
}

if (isPhoneMocked) {
  clientId = 'browser'
  Object.assign(lumaro, {
    /** Simulates a push message: `lumaro.push({ title: '…' })`. */
    push: callPushMessageListeners,
    /** Simulates a tap on a notification: `lumaro.tapPush('/pages/…')`. */
    tapPush: callNotificationTapListeners,
  })
}

/**
 * Returns the push service's id for this phone. Returns undefined in browsers, and until the phone has registered with
 * the push service.
 */
export const getPushClientId = () => clientId

/** Shows a notification. The app handles a tap on it like a tap on a push message. */
export async function showNotification({ title = '', content = '', path = '' }: PushMessage) {
  if (!isNative) {
    return withMock('notification', { title, content, path }, async () => {
      const { showNotify } = await import('./lazyVant')
      showNotify({
        message: `${title}\n${content}`,
        color: 'var(--ink)',
        background: 'var(--card)',
        className: 'lm-card',
        teleport: '#frame',
        onClick: () => callNotificationTapListeners(path),
      })
      return undefined
    })
  }
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  // The id must be a 32-bit integer.
  const id = Date.now() % 2_147_483_647
  // Don't request an exact time, because Android would open its settings and ask the user for another permission.
  const notification = { id, title, body: content, extra: { payload: path }, isExactNotification: false }
  await LocalNotifications.schedule({ notifications: [notification] })
  return undefined
}

/**
 * Sets the number on the app's icon. Does nothing if the user hasn't granted permission yet, because an iPhone would
 * otherwise ask for it before the app has explained why.
 */
export async function setAppBadge(number: number) {
  if (!isNative) return withMock('badge', number, () => undefined)
  const { Badge } = await import('@capawesome/capacitor-badge')
  if ((await Badge.checkPermissions()).display !== 'granted') return undefined
  // This fails on phones whose home screen can't show numbers.
  await Badge.set({ count: number }).catch(console.info)
  return undefined
}

/** Returns whether the app may show notifications. Asks the user if they haven't decided yet. */
export async function requestNotificationPermission() {
  if (!isNative) return true
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  return (await LocalNotifications.requestPermissions()).display === 'granted'
}

export const openNotificationSettings = () => openPhoneSettings('notifications')
