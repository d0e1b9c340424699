import type { Numeric } from '@/common/numeric'

/** Value and conditions of a city voucher. Amounts are in yuan. */
export interface VoucherKind {
  /** Minimum purchase amount for using the voucher. */
  consume_full_money?: Numeric
  /** Discount that the voucher gives. */
  consume_money?: Numeric
}

/** A type of merchant, such as noodle restaurants, for which users can reserve a city voucher. */
export interface VoucherCategory {
  id?: Numeric
  title?: string
  desc?: string
  /** Number of vouchers in the draw. Empty for the category "any type", which includes all others. */
  num?: Numeric | null
}

/** The rules of the city voucher campaign. */
export interface CampaignRule {
  title?: string
  /** The rules as HTML. */
  content?: string
}

/** Result of the draw for a city voucher. */
export interface DrawnVoucher extends VoucherKind {
  /** 1: the user has won a voucher. */
  is_get?: Numeric
  /** Purpose of the voucher, such as 餐饮 (dining). */
  title?: string
}

/** A batch of pickup cards. Users first make a reservation, and later draw to find out what they have won. */
export interface PickupCardBatch {
  id?: Numeric
  /** Next step for the logged-in user. 0: draw, 1: view the prize, any other value: make a reservation. */
  is_open?: Numeric
  /** Poster for logged-in users. */
  image?: string
  /** Distance from the top of `image` to the button on it, such as "820rpx". */
  position?: string
  /** Poster for people who aren't logged in. */
  imageb?: string
  /** Distance from the top of `imageb` to the form on it, such as "820rpx". */
  positionb?: string
}

/** Prizes of the pickup card draw. `membership` means three months of platform membership. */
export const PickupCardPrizeType = { nothing: 0, membership: 1, pickupCard: 2 } as const

/** Result of a pickup card draw. */
export interface PickupCardPrize {
  /** One of `PickupCardPrizeType`. */
  type?: Numeric
  /** Value of the pickup card in yuan, if the user has won one. */
  money?: Numeric
  /** 1: the user has claimed the prize. */
  status?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.getConsumeType': { big?: VoucherKind[] | null; normal?: VoucherKind[] | null } | null
    /** 1: the user has a reservation for the voucher draw, 0: no reservation. */
    'coupon.getUserStatusEnd': Numeric
    'coupon.getSubscribeType': VoucherCategory[] | null
    'coupon.getRule': CampaignRule[] | null
    'coupon.upSubscribeEnd': unknown
    /** 1: the user has already drawn a voucher. */
    'coupon.checkUserConsumeEnd': Numeric
    'coupon.lookSubscribeEnd': DrawnVoucher | null
    'couponMore.shopCouponBatch': PickupCardBatch | null
    'couponMore.shopCouponBatchNoToken': PickupCardBatch | null
    /** If `status` is 1, the user has a reservation for the pickup card draw. */
    'couponMore.nowBatchStatus': { status?: Numeric } | null
    'couponMore.lookThirdsubscribeFromBatchId': PickupCardPrize | null
    'couponMore.lookThirdsubscribeFromBatchIdNoToken': PickupCardPrize | null
  }
}
