import type { Numeric } from '@/common/numeric'

/**
 * A gift card that a user sends to someone's phone number, or that a partner company gives away. Accepted gift cards
 * become pickup cards in the recipient's wallet.
 */
export interface GiftCard {
  id?: number
  /** Recipient's name, as typed by the sender. */
  user_name?: string
  user_phone?: string
  /** Greeting to the recipient. */
  descc?: string
  /** Value in yuan. */
  money?: Numeric
  /** Number of cards in the gift. */
  num?: Numeric
  /** Title of a partner company's card. */
  title?: string
  send_name?: string
  send_phone?: string
  create_at?: string
  /** 0: not accepted yet, 1: accepted, 2: used, 3: refunded. */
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
