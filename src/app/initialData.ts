import { acceptAnySuccessCode, api } from '@/api'
import { trackMissingData } from '@/common/failedRequests'
import { store } from '@/store'

const setImageHostMissing = trackMissingData(loadImageHost)

/**
 * Loads the base URL of uploaded images unless it is already known. If the request fails, the app repeats it when it
 * returns to the foreground, when the user opens another page, and when the user taps on "重试" (retry) on any page.
 */
export async function loadImageHost() {
  if (store.httpImg) return
  setImageHostMissing(true)
  const { msg } = await acceptAnySuccessCode(api.httpImg.GetHttpName({}))
  const url = String(msg)
  const isUrl = /^https?:\/\//i.test(url)
  if (!isUrl) return
  setImageHostMissing(false)
  store.httpImgd(url.replace(/\/$/, ''))
}

const setCampaignMissing = trackMissingData(loadVoucherCampaign)

/** Loads the id of the current campaign for city vouchers. */
export async function loadVoucherCampaign() {
  setCampaignMissing(true)
  const { code, data } = await api.coupon.getBatch({})
  setCampaignMissing(false)
  if (code === 1) store.setBatch(data)
}
