import { api, moveMsgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { getCampusCardSchoolId } from './cardLogin'

/**
 * Loads the merchant record of a school, by default of the school whose campus card the user has logged in to. If the
 * server refuses, no error message is shown, because most pages also work without the record. Set `optional` on a page
 * where the user can submit something before the record has loaded.
 */
export const useSchool = (merchant_id: Numeric = getCampusCardSchoolId(), { optional = false } = {}) =>
  useAsyncData(() => moveMsgToData(api.merchant.getMerchantOne({ merchant_id })), { errorMessage: false, optional })
