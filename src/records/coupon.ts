import { getCodeLabel } from '@/common/labels'
import type { Numeric } from '@/common/numeric'
import type { ShopRecord } from './merchant'

/** A coupon that a merchant sells. Amounts are in yuan. */
export interface CouponRecord {
  id?: number
  coupon_img?: string
  /** More images of the coupon, separated by ",". */
  swiper_img?: string
  coupon_title?: string
  coupon_describe?: string
  /** Price of the coupon itself. */
  price?: Numeric
  /** Amount that a discount coupon takes off a purchase. */
  discount?: Numeric
  /** Minimum purchase amount for using a discount coupon. */
  full_money?: Numeric
  /** Description as HTML. */
  detail?: string
  /** Coupon type. 1: discount coupon, 2: coupon for a set meal. */
  red_packet_type?: Numeric
  /** Dishes of a set meal with their prices, grouped by course: "主食|米饭*1.2,面条*1.3#饮品|可乐*2.5". */
  coupon_content?: string
  /** Number of coupons issued. */
  num?: Numeric
  /** Number of coupons still available. */
  surplus?: Numeric
  /** Maximum number of coupons per customer. */
  buy_num?: Numeric
  /** Number of coupons sold, despite the field's name. */
  stock?: Numeric
  /** 1: users who share the coupon earn `share_scale` percent of its price when somebody buys it. */
  is_share?: Numeric
  share_scale?: Numeric
  /** Times at which the shop accepts the coupon, as text for customers. */
  use_time?: string
  /** Terms of use, separated by "#". */
  use_rule?: string
  /** Expiry time in Unix seconds. */
  overdue_time?: Numeric
  merchant?: ShopRecord | null
}

/** A merchant's coupon that the user has bought. Amounts are in yuan. */
export interface UserCoupon {
  id?: number
  /** Id of the `CouponRecord` that describes this coupon. */
  coupon_id?: number
  /** Coupon number. The order in which the user bought the coupon has the same number. */
  buy_order_number?: string
  merchant_id?: number
  merchant_name?: string
  coupon_title?: string
  coupon_img?: string
  /** Coupon type. 1: discount coupon, 2: coupon for a set meal. */
  red_packet_type?: Numeric
  /** Price that the user paid for the coupon. */
  price?: Numeric
  /** Amount that a discount coupon takes off a purchase. */
  discount?: Numeric
  /** Minimum purchase amount for using a discount coupon. */
  full_money?: Numeric
  create_time?: string
  /** Expiry time in Unix seconds. */
  overdue_time?: Numeric
  /** 0: unused, 1: used, 4: expired. */
  status?: Numeric
  /** Id of the bill that the user paid with this coupon. */
  mybill_id?: Numeric
  /** Dishes of a set meal with their prices, grouped by course: "主食|米饭*1.2,面条*1.3#饮品|可乐*2.5". */
  coupon_content?: string
  /** Image of the QR code that the shop scans to redeem the coupon. */
  code_url?: string
  /** Redemption code as text, shown below the QR code. */
  code?: string
}

const couponTypeLabels = { 1: '抵扣券', 2: '套餐券' }

/** Returns the label for a coupon's type, or an empty string if the type is unknown. */
export const getCouponTypeLabel = (coupon: { red_packet_type?: Numeric }) =>
  getCodeLabel(couponTypeLabels, coupon.red_packet_type)

/** Returns whether a coupon takes an amount off a purchase (type 1). Other coupons pay for a set meal (type 2). */
export const isDiscountCoupon = (coupon: { red_packet_type?: Numeric }) => Number(coupon.red_packet_type) === 1

/** A government voucher that lowers the price of a purchase in local shops. Amounts are in yuan. */
export interface CityVoucher {
  id?: number
  /**
   * Type of the voucher. 1: cashback voucher for big supermarkets, 2: voucher won in the city's prize draw. A higher
   * number is the id of the merchant category that accepts the voucher.
   */
  consume_type?: Numeric
  /** Amount that the voucher takes off a purchase. */
  consume_money?: Numeric
  /** Minimum purchase amount for using the voucher. */
  consume_full_money?: Numeric
  /** Id of the phone that won the voucher in the prize draw. Only this phone can use the voucher. */
  user_cid?: string
  /** Name of the shop category that accepts the voucher, such as restaurants. */
  consume_bigtype?: string
  /** Expiry time in Unix seconds. */
  over_time?: Numeric
  /** 0: unused, 1: used, 4: expired. */
  status?: Numeric
  /** Image of the QR code that the shop scans to redeem the voucher. */
  code_url?: string
  /** Redemption code as text, shown below the QR code. */
  code?: string
}

/** A pickup card for one merchant or for the mall, or a coupon issued by the platform. Amounts are in yuan. */
export interface PlatformCoupon {
  id?: number
  coupon_money?: Numeric
  /** The same amount as `coupon_money`. The wallet page reads this field. */
  consume_money?: Numeric
  /** Type of the coupon or card. 1: discount coupon for a small amount. Any other value: pickup card. */
  consume_type?: Numeric
  /** Name of the coupon or card. */
  consume_bigtype?: string
  /** Description. */
  descc?: string
  merchant_id?: Numeric
  /** Id of the merchant category that accepts a pickup card. 0: the mall accepts it. */
  classify_one?: Numeric
  /** Expiry time in Unix seconds. Empty if the coupon or card never expires. */
  over_time?: Numeric | null
  /** 0: unused. */
  status?: Numeric
  /** Id of the order that was paid with the pickup card. */
  pig_order_id?: Numeric
  /** Pass this value to the API to request all orders that were paid with the pickup card. */
  pigid?: Numeric
}
