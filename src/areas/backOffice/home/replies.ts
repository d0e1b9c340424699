import type { Numeric } from '@/common/numeric'

/** A payment from a customer who scanned the shop's QR code. */
export interface CollectionRecord {
  id?: number
  order_pay_way?: string
  order_number?: string
  create_time?: string
  /** Amount that the customer has paid. */
  order_price?: Numeric
  /** Amount that the shop receives. The payment fee is already deducted. */
  rate_money?: Numeric
}

/** A paid order that a pork shop has placed or received. */
export interface PorkShopOrder {
  id?: number
  order_number?: string
  order_pay_way?: string
  pay_time?: number
  now_money?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.CollectList': CollectionRecord[] | null
    /** Orders that the merchant has placed. */
    'merchant.getMerchantBuyOrder': PorkShopOrder[] | null
    /** Orders that the merchant's shop has received. */
    'merchant.getMerchantGetOrder': PorkShopOrder[] | null
    /** The talent portal user whose payment code was scanned. */
    'talent.qr2user': { id: number; user_img: string; user_name: string }
  }

  interface RequestParams {
    'merchant.CollectList': { merchant_message_id: Numeric; page: Numeric; dateran: string }
    'merchant.getMerchantBuyOrder': { page: Numeric }
    'merchant.getMerchantGetOrder': { page: Numeric }
    'talent.qr2user': { url: string }
  }
}
