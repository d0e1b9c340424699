import { withLoading } from '@/common/withLoading'
import { isNative } from '@/platform/native'
import { isPhoneMocked } from '@/platform/mockPhone'
import { store } from '@/store'

/** Later it comes no more: not every phone has a push service, and no browser. */
const comesWithin = isNative || isPhoneMocked ? 15_000 : 0

async function coming() {
  while (!store.cid && performance.now() < comesWithin) await new Promise((done) => setTimeout(done, 200))
}

/** The phone's id at the push service, by which vouchers from a draw know it. Right after the start it is waited for. */
export async function getPhoneId() {
  if (!store.cid) await withLoading(coming())
  return store.cid
}
