import { getShareLink } from '@/actions/getShareLink'
import type { MerchantRecord } from '@/records/merchant'

/**
 * Returns the URL in a shop's QR code, which customers scan to pay. This app opens the page that is named after the "#".
 * Other apps open the whole URL, which leads to the same page on the web.
 */
export const getShopPaymentUrl = ({ id }: MerchantRecord) => getShareLink('pages/publicPage/pay', { merchant_id: id })
