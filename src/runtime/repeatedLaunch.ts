import { storage } from '@/common/storage'

/*
 * When Android restarts an app that it has closed in the background, it repeats the notification or link that first
 * started the app. That notification or link must not open its page a second time.
 */

/** Returns whether a notification has opened its page before. Remembers the last 20 notifications. */
export function isRepeatedNotification(notificationId: string) {
  const openedIds = storage.get('notices') ?? []
  const otherIds = openedIds.filter((id) => id !== notificationId)
  storage.set('notices', [...otherIds, notificationId].slice(-20))
  return openedIds.includes(notificationId)
}

/**
 * If the app was in the background for longer than this, it starts with the home tab instead of restoring its pages.
 */
export const restoreTimeout = 30 * 60_000

/**
 * Returns whether Android repeats the link that started the app last time. Another app may use the same link again at
 * any time, so the link only counts as repeated while the app would restore its pages.
 */
export function isRepeatedLaunch(link = '') {
  const previousLink = storage.get('startedBy')
  storage.set('startedBy', link)
  const timeInBackground = Date.now() - (storage.get('hidden') ?? 0)
  return link !== '' && link === previousLink && timeInBackground < restoreTimeout
}
