import type { Numeric } from '@/common/numeric'

/** What a voucher of the city is worth. Amounts are yuan. */
export interface VoucherKind {
  /** It takes off `consume_money` from this sum on. */
  consume_full_money?: Numeric
  consume_money?: Numeric
}

/** What people reserve a voucher for. */
export interface VoucherCategory {
  id?: Numeric
  title?: string
  desc?: string
  /** How many vouchers there are; nothing for those that come from all categories. */
  num?: Numeric | null
}

export interface CampaignRule {
  title?: string
  /** HTML */
  content?: string
}

export interface DrawnVoucher extends VoucherKind {
  /** 1: a voucher was won. */
  is_get?: Numeric
  title?: string
}

/** A batch of pickup cards that people reserve and draw. */
export interface CardBatch {
  id?: Numeric
  /** For the signed-in user: 0 he can draw, 1 he has drawn; otherwise he has to reserve first. */
  is_open?: Numeric
  /** The batch's picture, and how far from its top the button stands: "820rpx". */
  image?: string
  position?: string
  /** The same for people without an account. */
  imageb?: string
  positionb?: string
}

export interface CardPrize {
  /** 0 nothing, 1 three months of membership, 2 a pickup card. */
  type?: Numeric
  /** The card's amount in yuan. */
  money?: Numeric
  /** 1 once it was taken. */
  status?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.getConsumeType': { big?: VoucherKind[] | null; normal?: VoucherKind[] | null } | null
    /** 1 reserved, 0 not. */
    'coupon.getUserStatusEnd': Numeric
    'coupon.getSubscribeType': VoucherCategory[] | null
    'coupon.getRule': CampaignRule[] | null
    'coupon.upSubscribeEnd': unknown
    /** 1: the user has drawn already. */
    'coupon.checkUserConsumeEnd': Numeric
    'coupon.lookSubscribeEnd': DrawnVoucher | null
    'couponMore.shopCouponBatch': CardBatch | null
    'couponMore.shopCouponBatchNoToken': CardBatch | null
    /** 1 reserved. */
    'couponMore.nowBatchStatus': { status?: Numeric } | null
    'couponMore.lookThirdsubscribeFromBatchId': CardPrize | null
    'couponMore.lookThirdsubscribeFromBatchIdNoToken': CardPrize | null
  }
}
