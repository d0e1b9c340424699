import type { Numeric } from '@/common/numeric'

/** Money for somebody's phone number, with a greeting. Once it is accepted, it is a card in his wallet. */
export interface GiftCard {
  id?: number
  /** Who gets it, as the giver has typed it. */
  user_name?: string
  user_phone?: string
  /** The greeting. */
  descc?: string
  /** In yuan. */
  money?: Numeric
  num?: Numeric
  /** Of a partner's card: what it is for. */
  title?: string
  send_name?: string
  send_phone?: string
  create_at?: string
  /** 0 not accepted yet, 1 accepted, 2 used, 3 paid back. */
  status?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'user.userThList': { coupon_info?: GiftCard | null }[] | null
    'couponMore.thirdCouponList': GiftCard[] | null
    'couponMore.getCouponInfoFromMessageId': GiftCard | null
  }

  interface RequestParams {
    'user.userThList': { phone: string }
    'couponMore.thirdCouponList': { phone?: string }
    'couponMore.getCouponInfoFromMessageId': { id: Numeric }
    'couponMore.getThird': { id: Numeric; realPhone?: string }
  }
}
