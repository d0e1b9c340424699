import { api, inMsg } from '@/api'
import type { Numeric } from '@/common/same'
import { useLoaded } from '@/components/show/loaded'
import { cardSchool } from './session'

/**
 * The record of a school, if not of the one whose card is signed in. Pages do without it where it doesn't come; only fees
 * are paid as it says.
 */
export const useSchool = (merchant_id: Numeric = cardSchool(), { beside = false } = {}) =>
  useLoaded(() => inMsg(api.merchant.getMerchantOne({ merchant_id })), { refused: '', beside })
