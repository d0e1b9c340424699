import { getShareLink } from '@/actions/getShareLink'
import type { MerchantRecord } from '@/records/merchant'

/** What customers scan to pay a shop: the app opens what stands behind the "#", anything else the whole address. */
export const collectionCode = ({ id }: MerchantRecord) => getShareLink('pages/publicPage/pay', { merchant_id: id })
