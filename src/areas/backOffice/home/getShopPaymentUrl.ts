import { getShareLink } from '@/actions/getShareLink'
import type { MerchantRecord } from '@/records/merchant'

/**
 * Returns the URL for the QR code that customers scan to pay a shop. This app's scanner opens the payment page in the
 * app. Other scanners open the same page on the web.
 */
export const getShopPaymentUrl = ({ id }: MerchantRecord) => getShareLink('pages/publicPage/pay', { merchant_id: id })
