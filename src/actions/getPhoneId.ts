import { createRandomId } from '@/common/createRandomId'
import { storage } from '@/common/storage'
import { withLoading } from '@/common/withLoading'
import { isNative } from '@/platform/native'
import { isPhoneMocked } from '@/platform/mockPhone'
import { store } from '@/store'

/** A plain browser gets no id. It doesn't know the user's city, so it can neither draw nor use city vouchers. */
const canHaveId = isNative || isPhoneMocked

/** Milliseconds after app start. Stop waiting for a push id then, because many phones have no push service. */
const pushIdTimeout = 15_000

async function waitForPushId() {
  while (!store.cid && performance.now() < pushIdTimeout) await new Promise((resolve) => setTimeout(resolve, 200))
}

/**
 * Returns the id that identifies this phone in city voucher draws, or '' in a plain browser. The first draw uses the
 * phone's push id, or a new id if there is none. The id is saved, because later draws must send the same one even if
 * the push id changes.
 */
export async function getPhoneId() {
  if (!canHaveId) return ''
  if (!storage.get('phoneId') && !store.cid) await withLoading(waitForPushId())
  const id = storage.get('phoneId') ?? (store.cid || createRandomId())
  storage.set('phoneId', id)
  return id
}

/** Returns whether `id` belongs to this phone. City vouchers can only be used on the phone that won them. */
export async function isIdOfThisPhone(id: string | undefined) {
  const matchesThisPhone = () => Boolean(id) && [storage.get('phoneId'), store.cid].includes(id)
  if (canHaveId && !matchesThisPhone()) await withLoading(waitForPushId())
  return matchesThisPhone()
}
