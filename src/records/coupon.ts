/** A coupon that a merchant sells. Amounts are yuan. */
export interface CouponRecord {
  id?: number
  coupon_img?: string
  coupon_title?: string
  coupon_describe?: string
  price?: string | number
  /** What it takes off, from `full_money` on. */
  discount?: string | number
  full_money?: string | number
  /** HTML */
  detail?: string
  /** 1 takes money off, 2 a set meal. */
  red_packet_type?: string | number
  /** How many there were, and how many are left. */
  num?: string | number
  surplus?: string | number
  merchant?: { id?: number; shop_name?: string } | null
}
