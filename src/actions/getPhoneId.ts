import { createRandomId } from '@/common/createRandomId'
import { storage } from '@/common/storage'
import { withLoading } from '@/common/withLoading'
import { isPhoneMocked } from '@/platform/mockPhone'
import { isNative } from '@/platform/native'
import { store } from '@/store'

/**
 * Whether this device has a phone id, which is only needed for city vouchers. Users can't draw or use these vouchers in
 * a browser, because browsers can't tell in which city the user is.
 */
const supportsPhoneId = isNative || isPhoneMocked

/** Many phones have no push service, so stop waiting for a push id this many milliseconds after the app has started. */
const pushIdTimeout = 15_000

/** Waits until the push service has given the phone an id (`store.cid`), or until the timeout. */
async function waitForPushId() {
  // `performance.now()` returns the milliseconds since the app started.
  while (!store.cid && performance.now() < pushIdTimeout) {
    await new Promise((resolve) => setTimeout(resolve, 200))
  }
}

/**
 * Returns the id that identifies this phone in city voucher draws, or '' in a browser. This is the phone's push id, or
 * a random id if there is none. The id is saved, because all draws must use the same one, even if the push id changes.
 */
export async function getPhoneId() {
  if (!supportsPhoneId) return ''
  if (!storage.get('phoneId') && !store.cid) await withLoading(waitForPushId())
  // Prefer the saved id. Another call may have saved it while this call was waiting.
  const id = storage.get('phoneId') ?? (store.cid || createRandomId())
  storage.set('phoneId', id)
  return id
}

/**
 * Returns whether `id` is the phone id or the push id of this phone. Users can only use a city voucher on the phone on
 * which they won it.
 */
export async function isIdOfThisPhone(id: string | undefined) {
  const isKnownId = () => Boolean(id) && (id === storage.get('phoneId') || id === store.cid)
  // The app may have just started, so the push id may still be missing.
  if (supportsPhoneId && !isKnownId()) await withLoading(waitForPushId())
  return isKnownId()
}
