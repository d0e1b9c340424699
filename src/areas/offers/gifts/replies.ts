import type { Numeric } from '@/common/numeric'
import type { OrderKind } from '@/records/orderKind'

/**
 * A gift card from another user or from a partner company. Users send gift cards to a phone number. After the recipient
 * has accepted a gift card, it becomes a pickup card in the recipient's wallet.
 */
export interface GiftCard {
  id?: number
  /** Name of the recipient, as entered by the sender. */
  user_name?: string
  user_phone?: string
  /** Greeting for the recipient. */
  descc?: string
  /** Value in yuan. */
  money?: Numeric
  /** Number of cards in the gift. */
  num?: Numeric
  /** Title of the card, if a partner company issued it. */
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

  interface PaymentParams {
    gift: {
      order_type: typeof OrderKind.pickupCard
      money: string
      user_id: Numeric
      toUserName: string
      toUserPhone: string
      descc: string
      sendName: string
      sendPhone: string
      pay_mode: string
    }
  }
}
