import { shareLink } from '@/actions/shareLink'
import type { MerchantRecord } from '@/records/merchant'

/** What customers scan to pay a shop: the app opens what stands behind the "#", anything else the whole address. */
export const collectionCode = ({ id }: MerchantRecord) => shareLink('pages/publicPage/pay', { merchant_id: id })
