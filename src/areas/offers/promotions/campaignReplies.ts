import type { Numeric } from '@/common/numeric'

/** A kind of city voucher: the amount that it takes off, and the minimum purchase. Amounts are in yuan. */
export interface VoucherKind {
  /** Minimum purchase. */
  consume_full_money?: Numeric
  /** Amount that the voucher takes off. */
  consume_money?: Numeric
}

/** A category for which users can reserve a city voucher, such as noodle restaurants. */
export interface VoucherCategory {
  id?: Numeric
  title?: string
  desc?: string
  /** Number of vouchers. Empty for the option that covers all categories. */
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
  /** What the voucher is for, such as 餐饮 (dining). */
  title?: string
}

/** A batch of pickup cards. Users reserve a card, and later draw to find out what they have won. */
export interface CardBatch {
  id?: Numeric
  /** What the logged-in user can do. 0: draw, 1: look at the prize, any other value: reserve a card. */
  is_open?: Numeric
  /** Poster of the batch. */
  image?: string
  /** Distance between the top of the poster and the button on it: "820rpx". */
  position?: string
  /** Poster for guests. */
  imageb?: string
  /** Distance between the top of the guests' poster and the form on it. */
  positionb?: string
}

/** What a user has won with the reservation of a pickup card. */
export interface CardPrize {
  /** 0: nothing, 1: three months of platform membership, 2: a pickup card. */
  type?: Numeric
  /** Value of the pickup card in yuan. */
  money?: Numeric
  /** 1: the user has claimed the prize. */
  status?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.getConsumeType': { big?: VoucherKind[] | null; normal?: VoucherKind[] | null } | null
    /** 1: the user has reserved a voucher, 0: no reservation. */
    'coupon.getUserStatusEnd': Numeric
    'coupon.getSubscribeType': VoucherCategory[] | null
    'coupon.getRule': CampaignRule[] | null
    'coupon.upSubscribeEnd': unknown
    /** 1: the user has already drawn. */
    'coupon.checkUserConsumeEnd': Numeric
    'coupon.lookSubscribeEnd': DrawnVoucher | null
    'couponMore.shopCouponBatch': CardBatch | null
    'couponMore.shopCouponBatchNoToken': CardBatch | null
    /** If `status` is 1, the user has reserved a card. */
    'couponMore.nowBatchStatus': { status?: Numeric } | null
    'couponMore.lookThirdsubscribeFromBatchId': CardPrize | null
    'couponMore.lookThirdsubscribeFromBatchIdNoToken': CardPrize | null
  }
}
