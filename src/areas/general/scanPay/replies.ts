import type { Numeric } from '@/common/numeric'
import type { PayCoupon, PickupCard } from './coupons'

declare module '@/api/replies' {
  interface Replies {
    /** What one holds for a merchant: his coupons, then the government's vouchers. */
    'coupon.scanList': { list?: PayCoupon[] | null; list_zf?: PayCoupon[] | null } | null
    'coupon.couponThird': { list?: PickupCard[] | null } | null
  }

  interface RequestParams {
    'coupon.scanList': { user_id: Numeric; merchant_id: Numeric }
    'coupon.couponThird': { merchant_id: Numeric }
  }
}
