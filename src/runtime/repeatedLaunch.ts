import { storage } from '@/common/storage'

/*
 * Android opens an app that it has closed in the back by what had started it first, and names that again: a notice or a
 * link, whatever has led somewhere since.
 */

/** Each notice leads once. */
export function isRepeatedNotification(notice: string) {
  const led = storage.get('notices') ?? []
  storage.set('notices', [...led.filter((one) => one !== notice), notice].slice(-20))
  return led.includes(notice)
}

/** Whoever comes back to the app later begins anew. */
export const restoreTimeout = 30 * 60_000

/** The same link may come any time, so only the one that has started the app is remembered, for as long as that comes back. */
export function isRepeatedLaunch(link = '') {
  const before = storage.get('startedBy')
  storage.set('startedBy', link)
  return link !== '' && link === before && Date.now() - (storage.get('hidden') ?? 0) < restoreTimeout
}
