import { api, msgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { cardSchool } from './session'

/**
 * The record of a school, if not of the one whose card is signed in. Pages do without it where it doesn't come; only fees
 * are paid as it says.
 */
export const useSchool = (merchant_id: Numeric = cardSchool(), { beside = false } = {}) =>
  useAsyncData(() => msgToData(api.merchant.getMerchantOne({ merchant_id })), { errorMessage: '', optional: beside })
