import type { Numeric } from '@/common/same'

/** Money that a shop took in. Amounts are yuan. */
export interface ShopBill {
  id?: number
  order_number?: string
  /** Its words stand in `records/bill.ts`. */
  order_type?: Numeric
  /** 1: paid with a coupon. */
  is_coupon?: Numeric
  /** How it was paid, in words. */
  order_pay_way?: string
  /** What the customer paid. */
  order_price?: Numeric
  now_money?: Numeric
  /** What a subsidised coupon took off. */
  subsidy?: Numeric | null
  /** The face value of a coupon, and what the customer had paid for it. */
  discount?: Numeric
  money?: Numeric
  pay_time?: Numeric
}
