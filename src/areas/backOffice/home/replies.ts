import type { Numeric } from '@/common/numeric'

/** Money that came in by the shop's code. */
export interface CollectionRecord {
  id?: number
  order_pay_way?: string
  order_number?: string
  create_time?: string
  order_price?: Numeric
  /** What is left of it after the fee. */
  rate_money?: Numeric
}

export interface PigOrderRecord {
  id?: number
  order_number?: string
  order_pay_way?: string
  pay_time?: number
  now_money?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.CollectList': CollectionRecord[] | null
    'merchant.getMerchantBuyOrder': PigOrderRecord[] | null
    'merchant.getMerchantGetOrder': PigOrderRecord[] | null
    /** Whose talent wallet a scanned code opens. */
    'talent.qr2user': { id: number; user_img: string; user_name: string }
  }

  interface RequestParams {
    'merchant.CollectList': { merchant_message_id: Numeric; page: Numeric; dateran: string }
    'merchant.getMerchantBuyOrder': { page: Numeric }
    'merchant.getMerchantGetOrder': { page: Numeric }
    'talent.qr2user': { url: string }
  }
}
