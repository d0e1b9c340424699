import { api, moveMsgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { getCurrentCampusCardSchoolId } from './cardLogin'

/**
 * Loads a school's merchant record. Defaults to the school whose campus card the user has logged in to. Shows no error
 * message, because most pages also work without the record. Set `optional` to let the user submit something before the
 * record has loaded.
 */
export const useSchoolRecord = (merchant_id: Numeric = getCurrentCampusCardSchoolId(), { optional = false } = {}) =>
  useAsyncData(() => moveMsgToData(api.merchant.getMerchantOne({ merchant_id })), { errorMessage: false, optional })
