import { unanswered } from '@/actions/once'
import { anyCode, api } from '@/api'
import { store } from '@/store'

/**
 * Asks where pictures are served. Only a web address is taken; while there is none, each show of
 * the app asks again, and so does "重试" on any page.
 */
export async function askImageBase() {
  if (store.httpImg) return
  unanswered.add(askImageBase)
  const { msg } = await anyCode(api.httpImg.GetHttpName({}))
  if (!/^https?:\/\//i.test(String(msg))) return
  unanswered.delete(askImageBase)
  store.httpImgd(String(msg).replace(/\/$/, ''))
}

export async function askBatch() {
  const { code, data } = await api.coupon.getBatch({})
  if (code === 1) store.setBatch(data)
}
