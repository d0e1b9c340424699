import { ignoreCode, api } from '@/api'
import { registerRetry } from '@/common/failedRequests'
import { store } from '@/store'

const isMissing = registerRetry(loadImageHost)
/**
 * Asks where pictures are served. Only a web address is taken; while there is none, each show of
 * the app asks again, and so does "重试" on any page.
 */
export async function loadImageHost() {
  if (store.httpImg) return
  isMissing(true)
  const { msg } = await ignoreCode(api.httpImg.GetHttpName({}))
  if (!/^https?:\/\//i.test(String(msg))) return
  isMissing(false)
  store.httpImgd(String(msg).replace(/\/$/, ''))
}

const isBatchMissing = registerRetry(loadBatch)
export async function loadBatch() {
  isBatchMissing(true)
  const { code, data } = await api.coupon.getBatch({})
  isBatchMissing(false)
  if (code === 1) store.setBatch(data)
}
