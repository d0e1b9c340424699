import { storage } from '@/common/storage'

/*
 * When Android restarts an app that it has closed in the background, it sends the app the same notification or link
 * that started the app before. The functions in this file find out whether that has happened, so that the notification
 * or link doesn't open its page again.
 */

/** Returns whether a notification has already opened its page. Also remembers this notification for later calls. */
export function isRepeatedNotification(notificationId: string) {
  const openedIds = storage.get('notices') ?? []
  const otherIds = openedIds.filter((id) => id !== notificationId)
  const maxRememberedIds = 20
  storage.set('notices', [...otherIds, notificationId].slice(-maxRememberedIds))
  return openedIds.includes(notificationId)
}

/**
 * If the app was in the background for longer than this, in ms, it starts with the home tab instead of restoring its
 * pages.
 */
export const restoreTimeout = 30 * 60_000

/** Remembers the link that has started the app, so that `isRepeatedLaunch` recognises it after a restart. */
export const rememberLaunchLink = (link = '') => storage.set('startedBy', link)

/** Returns whether Android has repeated the link that started the app last time. */
export function isRepeatedLaunch(link = '') {
  const isSameLink = link !== '' && link === storage.get('startedBy')
  // After a longer time in the background, the app doesn't restore its pages. So open the link's page, because the user
  // may have used the same link again.
  const hiddenSince = storage.get('hidden') ?? 0
  const willRestorePages = Date.now() - hiddenSince < restoreTimeout
  return isSameLink && willRestorePages
}
