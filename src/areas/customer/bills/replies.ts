import type { Numeric } from '@/common/numeric'
import type { UserRecord } from '@/records/user'

/** Payment or refund in the list of the user's bills. */
export interface BillRecord {
  id?: number
  /** Unix seconds, or a time that the server has already formatted. */
  pay_time?: Numeric
  classify?: { name?: string } | null
  /** Name of the payment method, such as "微信支付". */
  pay_type?: string
  /** Amount in yuan. Refunds are negative. */
  pay_money?: Numeric
}

/** One page of the bills in a date range, with totals in yuan. */
export interface BillPage {
  today_money?: Numeric
  count?: Numeric
  total_money?: Numeric
  list?: BillRecord[]
}

export interface BillDetail {
  merchant?: { shop_name?: string; merchant_name?: string } | null
  order_number?: string
  create_time?: string
  status?: Numeric
  pay_type?: string
  /** Pickup card that paid part of the price. An empty array if the user paid without a card. */
  thirdCouponInfo?: { id?: Numeric; coupon_money?: Numeric } | never[]
  orderInfo?: { deposit?: Numeric; order_type?: Numeric; order_price?: Numeric } | null
}

/** Commission for a product that somebody bought through the user's link. */
export interface CommissionRecord {
  order_number?: string
  pay_time?: Numeric
  /** Despite its name, this is the commission in yuan, not the price of the order. */
  order_price?: Numeric
}

export interface CommissionDetail {
  /** The buyer. */
  users?: (UserRecord & { wx_name?: string }) | null
  /** The commission in yuan. */
  share_money?: Numeric
  order_number?: string
  create_time?: string
  status?: Numeric
  goods_name?: string
  order_price?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    /** Some servers return a plain array of bills without the totals. */
    'user.MyBillList': BillPage | BillRecord[] | null
    'user.getMyBill': BillDetail | null
    'user.share_order': CommissionRecord[] | null
    'user.share_detail': CommissionDetail | null
  }

  interface RequestParams {
    'user.MyBillList': { page: Numeric; dateran: string; user_id: Numeric }
    'user.getMyBill': { id: Numeric }
    'user.share_order': { page: Numeric }
    'user.share_detail': { order_number: string }
  }
}
