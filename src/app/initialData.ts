import { acceptAnySuccessCode, api } from '@/api'
import { trackMissingData } from '@/common/failedRequests'
import { store } from '@/store'

const setImageHostMissing = trackMissingData(loadImageHost)

/**
 * Loads the base URL of uploaded images, unless the app already has it. After a failure, the app tries again when the
 * user returns to the app, opens another page, or taps on "重试" (retry) on any page.
 */
export async function loadImageHost() {
  if (store.httpImg) return
  // If the request fails, the host stays marked as missing, so that the app tries again later.
  setImageHostMissing(true)
  const reply = await acceptAnySuccessCode(api.httpImg.GetHttpName({}))
  // This endpoint returns its result in `msg` instead of `data`.
  const url = String(reply.msg)
  const isUrl = /^https?:\/\//i.test(url)
  if (!isUrl) return
  setImageHostMissing(false)
  const urlWithoutTrailingSlash = url.replace(/\/$/, '')
  store.httpImgd(urlWithoutTrailingSlash)
}

const setCampaignMissing = trackMissingData(loadVoucherCampaign)

/** Loads the id of the current city voucher campaign. */
export async function loadVoucherCampaign() {
  // If the request gets no response, the campaign stays marked as missing, so that the app tries again later.
  setCampaignMissing(true)
  const { code, data: campaignId } = await api.coupon.getBatch({})
  setCampaignMissing(false)
  if (code === 1) store.setBatch(campaignId)
}
