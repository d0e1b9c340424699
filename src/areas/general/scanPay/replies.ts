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
}
