import { whileLoading } from '@/common/whileLoading'
import { isNative } from '@/platform/native'
import { playsPhone } from '@/platform/standIn'
import { store } from '@/store'

/** Later it comes no more: not every phone has a push service, and no browser. */
const comesWithin = isNative || playsPhone ? 15_000 : 0

async function coming() {
  while (!store.cid && performance.now() < comesWithin) await new Promise((done) => setTimeout(done, 200))
}

/** The phone's id at the push service, by which vouchers from a draw know it. Right after the start it is waited for. */
export async function phoneId() {
  if (!store.cid) await whileLoading(coming())
  return store.cid
}
