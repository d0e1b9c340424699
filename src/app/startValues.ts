import { api } from '@/api'
import { store } from '@/store'

/**
 * Asks where pictures are served. Only a web address is taken; while there is none, each show of
 * the app asks again.
 */
export async function askImageBase() {
  if (store.httpImg) return
  const { msg } = await api.httpImg.GetHttpName({})
  if (/^https?:\/\//i.test(String(msg))) store.httpImgd(String(msg).replace(/\/$/, ''))
}

export async function askBatch() {
  const { code, data } = await api.coupon.getBatch({})
  if (code === 1) store.setBatch(data)
}
