import type { Numeric } from '@/common/numeric'
import type { UserRecord } from '@/records/user'

/** One bill in a list. */
export interface BillRecord {
  id?: number
  /** Text, or Unix seconds. */
  pay_time?: Numeric
  classify?: { name?: string } | null
  /** How it was paid, in words. */
  pay_type?: string
  /** Yuan; what came back has a minus. */
  pay_money?: Numeric
}

/** The bills of a period, with its figures beside the first rows. */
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
  /** The part that a pickup card paid; an empty list when there was none. */
  thirdCouponInfo?: { id?: Numeric; coupon_money?: Numeric } | never[]
  orderInfo?: { deposit?: Numeric; order_type?: Numeric; order_price?: Numeric } | null
}

/** What the user earned with one order from goods that he shared. */
export interface CommissionRecord {
  order_number?: string
  pay_time?: Numeric
  order_price?: Numeric
}

export interface CommissionDetail {
  users?: (UserRecord & { wx_name?: string }) | null
  share_money?: Numeric
  order_number?: string
  create_time?: string
  status?: Numeric
  goods_name?: string
  order_price?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    /** Some servers send the rows without the figures. */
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
