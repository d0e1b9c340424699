import { newId } from '@/common/newId'
import { storage } from '@/common/storage'
import { withLoading } from '@/common/withLoading'
import { isNative } from '@/platform/native'
import { isPhoneMocked } from '@/platform/mockPhone'
import { store } from '@/store'

/** A plain browser gets no id: it never knows the city, so it can neither draw vouchers nor pay with them. */
const canHaveId = isNative || isPhoneMocked

/** Milliseconds after the start. A push id that hasn't arrived by then never does: many phones have no push service. */
const pushIdTimeout = 15_000

async function waitForPushId() {
  while (!store.cid && performance.now() < pushIdTimeout) await new Promise((done) => setTimeout(done, 200))
}

/**
 * Returns the id by which the city's voucher draws know this phone, or '' in a plain browser. The first draw takes the push
 * id, or creates an id on a phone without one. All later draws send the same id, even if the push service changes its own.
 */
export async function getPhoneId() {
  if (!canHaveId) return ''
  if (!storage.get('phoneId') && !store.cid) await withLoading(waitForPushId())
  const id = storage.get('phoneId') ?? (store.cid || newId())
  storage.set('phoneId', id)
  return id
}

/** Returns whether a voucher that was drawn with this id was won on this phone. */
export async function isPhoneId(id: string | undefined) {
  const isKnown = () => Boolean(id) && [storage.get('phoneId'), store.cid].includes(id)
  if (canHaveId && !isKnown()) await withLoading(waitForPushId())
  return isKnown()
}
