import { getShareLink } from '@/actions/getShareLink'
import type { MerchantRecord } from '@/records/merchant'

/**
 * Returns the URL for a shop's QR code, which customers scan to pay. If they use this app, it opens the page after the
 * "#". Other apps open the whole URL, which shows the same page on the web.
 */
export const getShopPaymentUrl = ({ id }: MerchantRecord) => getShareLink('pages/publicPage/pay', { merchant_id: id })
