import { anyCode, api } from '@/api'
import { noteMissing } from '@/common/unanswered'
import { store } from '@/store'

const isMissing = noteMissing(askImageBase)
/**
 * Asks where pictures are served. Only a web address is taken; while there is none, each show of
 * the app asks again, and so does "重试" on any page.
 */
export async function askImageBase() {
  if (store.httpImg) return
  isMissing(true)
  const { msg } = await anyCode(api.httpImg.GetHttpName({}))
  if (!/^https?:\/\//i.test(String(msg))) return
  isMissing(false)
  store.httpImgd(String(msg).replace(/\/$/, ''))
}

const isBatchMissing = noteMissing(askBatch)
export async function askBatch() {
  isBatchMissing(true)
  const { code, data } = await api.coupon.getBatch({})
  isBatchMissing(false)
  if (code === 1) store.setBatch(data)
}
