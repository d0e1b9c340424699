import { api, msgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { getCardSchoolId } from './cardLogin'

/**
 * Loads the merchant record of a school. The default is the school whose campus card the user has logged in to. No error
 * message is shown if the record can't be loaded, because most pages work without it. Pass `optional` if the user can
 * also submit the page without the record.
 */
export const useSchool = (merchant_id: Numeric = getCardSchoolId(), { optional = false } = {}) =>
  useAsyncData(() => msgToData(api.merchant.getMerchantOne({ merchant_id })), { errorMessage: '', optional })
