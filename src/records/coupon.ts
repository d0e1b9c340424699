import { getLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import type { ShopRecord } from './merchant'

/** A coupon that a merchant sells. Amounts are yuan. */
export interface CouponRecord {
  id?: number
  coupon_img?: string
  /** Further pictures, joined with ",". */
  swiper_img?: string
  coupon_title?: string
  coupon_describe?: string
  price?: Numeric
  /** What it takes off, from `full_money` on. */
  discount?: Numeric
  full_money?: Numeric
  /** HTML */
  detail?: string
  /** 1 takes money off, 2 a set meal. */
  red_packet_type?: Numeric
  /** Goods of a set meal, as `readMeal` reads them. */
  coupon_content?: string
  /** How many there were, how many are left, and how many one may buy. */
  num?: Numeric
  surplus?: Numeric
  buy_num?: Numeric
  /** Sales, in spite of its name. */
  stock?: Numeric
  /** 1: whoever shares it gets so many percent of the price. */
  is_share?: Numeric
  share_scale?: Numeric
  use_time?: string
  /** Rules, joined with "#". */
  use_rule?: string
  /** Unix seconds. */
  overdue_time?: Numeric
  merchant?: ShopRecord | null
}

/** A merchant's coupon that somebody has bought. Amounts are yuan. */
export interface UserCoupon {
  id?: number
  /** Of the `CouponRecord` that it was bought from. */
  coupon_id?: number
  /** Its number, and that of its purchase. */
  buy_order_number?: string
  merchant_id?: number
  merchant_name?: string
  coupon_title?: string
  coupon_img?: string
  /** 1 takes money off, 2 a set meal. */
  red_packet_type?: Numeric
  price?: Numeric
  discount?: Numeric
  full_money?: Numeric
  create_time?: string
  /** Unix seconds. */
  overdue_time?: Numeric
  /** 0 unused, 1 used, 4 expired. */
  status?: Numeric
  /** The bill that it was used for. */
  mybill_id?: Numeric
  coupon_content?: string
  /** What the shop scans, as a picture, and what stands below it. */
  code_url?: string
  code?: string
}

/** What a coupon is called by its kind; nothing for other kinds. */
export const getCouponLabel = ({ red_packet_type }: { red_packet_type?: Numeric }) =>
  getLabel({ 1: '抵扣券', 2: '套餐券' }, red_packet_type)
export const isDiscountCoupon = ({ red_packet_type }: { red_packet_type?: Numeric }) => Number(red_packet_type) === 1

/** A voucher of the government. Amounts are yuan. */
export interface CityVoucher {
  id?: number
  /** 1 money back from a big supermarket, 2 won in the city's draw, above 2 for the merchant category of that number. */
  consume_type?: Numeric
  consume_money?: Numeric
  consume_full_money?: Numeric
  /** The id that the phone sent when it won the voucher. */
  user_cid?: string
  /** What it is good for, in a word. */
  consume_bigtype?: string
  /** Unix seconds. */
  over_time?: Numeric
  /** 0 unused, 1 used, 4 expired. */
  status?: Numeric
  /** What the shop scans, as a picture, and what stands below it. */
  code_url?: string
  code?: string
}

/** A pickup voucher for one merchant or for the mall, or a coupon of the platform. Amounts are yuan. */
export interface PlatformCoupon {
  id?: number
  coupon_money?: Numeric
  /** The same amount, as the wallet reads it. */
  consume_money?: Numeric
  /** 1: a small coupon that takes money off. */
  consume_type?: Numeric
  /** What it is called, and what is said about it. */
  consume_bigtype?: string
  descc?: string
  merchant_id?: Numeric
  /** Class of the merchants that take it; 0 in the mall. */
  classify_one?: Numeric
  /** Unix seconds; nothing when it holds for good. */
  over_time?: Numeric | null
  /** 0 as long as it hasn't been used. */
  status?: Numeric
  /** The order that it was used for, and what the list of its orders is asked by. */
  pig_order_id?: Numeric
  pigid?: Numeric
}
