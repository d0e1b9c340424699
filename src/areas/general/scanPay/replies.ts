import type { Numeric } from '@/common/numeric'
import type { PayCoupon, PickupCard } from './coupons'

declare module '@/api/replies' {
  interface Replies {
    /** The user's coupons from a merchant (`list`), and the user's city vouchers (`list_zf`). */
    'coupon.scanList': { list?: PayCoupon[] | null; list_zf?: PayCoupon[] | null } | null
    'coupon.couponThird': { list?: PickupCard[] | null } | null
  }

  interface RequestParams {
    'coupon.scanList': { user_id: Numeric; merchant_id: Numeric }
    'coupon.couponThird': { merchant_id: Numeric }
  }

  interface PaymentParams {
    /** `money` is the amount before all discounts. `is_coupon` is 1 if the user pays with a coupon. */
    scanToPay: {
      merchant_id: Numeric
      money: string
      user_coupon_id: Numeric
      is_coupon: Numeric
      user_third_coupon_id: Numeric
    }
  }
}
