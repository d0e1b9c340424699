import type { Numeric } from '@/common/same'

/** A coupon that the user has. */
export interface HeldCoupon {
  id?: Numeric
  /** What it takes off, in yuan. */
  coupon_money?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'user.myTuanzCoupon': { list?: HeldCoupon[] | null } | null
    /** The user's stored-value cards. */
    'user.cardList': { list?: { card_no?: Numeric; balance?: Numeric }[] | null } | null
    /** Whether the government pays a part of his meals. */
    'user.getCanteen': { status?: Numeric } | null
    'user.createOrderT': { order_id?: number } | null
  }
}
