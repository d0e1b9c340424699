import type { Numeric } from '@/common/numeric'
import type { PlatformCoupon } from '@/records/coupon'
import type { OrderKind } from '@/records/orderKind'

/** Prepaid card with a balance. */
export interface StoredValueCard {
  card_no?: Numeric
  /** In yuan. */
  balance?: Numeric
}

/** Card that the user can exchange for a specific product. */
export interface ProductCardRecord {
  coupon_code?: string
  coupon_name?: string
  /** ID of the order that the user placed with the card. 0 if the card is unused. */
  use_order_id?: Numeric
}

/** Coupon from a group leader. */
export interface GroupCoupon {
  id?: Numeric
  /** In yuan. */
  coupon_money?: Numeric
  merchant_id?: Numeric
}

/** Order that the user paid for with a pickup card. Amounts are in yuan. */
export interface SettlementOrder {
  id?: Numeric
  order_number?: string
  /** Name of the shop that accepted the card. */
  omerchant_name?: string
  order_pay_way?: string
  /** Unix seconds. */
  pay_time?: Numeric
  /** Total price, including the part that the card paid. */
  now_money?: Numeric
  /** Amount that the user paid in addition to the card. */
  order_price?: Numeric
}

/** List together with its total number of rows. */
export interface CountedList<Row> {
  list?: Row[] | null
  count?: Numeric
}

/** QR code that a group leader or dealer uses to invite customers. All fields are missing for other users. */
export interface PromotionCode {
  /** Path of the QR code picture on the server. */
  code_url?: string
  service_name?: string
  top_name?: string
}

/** Link that a group leader shares so that users can claim a coupon. Each user gets one coupon per link. */
export interface GroupLink {
  id?: number
  title?: string
  /** Value of each coupon in yuan. */
  money?: Numeric
  create_at?: string
}

/** User who has claimed a coupon from a group leader's link. */
export interface CouponClaim {
  mobile?: string
  create_time?: string
}

/** Customer who belongs to a group leader's group. */
export interface GroupMember {
  image?: string
  user_nickname?: string
  mobile?: string
}

/** Coupon that a group leader has given to a member of the group. */
export interface IssuedCoupon {
  id?: number
  mobile?: string
  coupon_money?: Numeric
  create_time?: string
  /** 1 if the member has used the coupon. */
  status?: Numeric
  use_time?: string
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.userList': CountedList<unknown> | null
    'coupon.userList_zf': CountedList<unknown> | null
    /** Includes the number of stored-value cards (`countc`), product cards (`countt`) and group coupons (`countd`). */
    'coupon.couponMore': (CountedList<PlatformCoupon> & { countc?: Numeric; countt?: Numeric; countd?: Numeric }) | null
    'user.cardList': CountedList<StoredValueCard> | null
    'user.ticketList': CountedList<ProductCardRecord> | null
    'user.myTuanzCoupon': CountedList<GroupCoupon> | null
    'user.getStCard': { card_no?: string; card_key?: string } | null
    /** The product that the user gets for a product card. */
    'user.goodInfoFormTicket': { id?: number } | null
    'coupon.couponThirdAll': {
      /** Number of orders that the user paid for with these cards. */
      pigOrder?: Numeric
      /** Total amount of these orders in yuan. */
      pigOrderMoney?: Numeric
      list?: PlatformCoupon[] | null
    } | null
    'coupon.getPigOrderList': SettlementOrder[] | null
    'coupon.getPigOrderDetai': SettlementOrder | null
    /** If the user already belongs to a service provider, the request fails, and the reply describes that provider. */
    'cattel.bangNiuShare': { service_name?: string; service_login_name?: string } | null
    'cattel.getShareImg': PromotionCode | null
    'user.tuansharelist': CountedList<GroupLink> | null
    'user.tuansharedetail': GroupLink | null
    /** `couponInfo` is missing if the user hasn't claimed a coupon from the link yet. */
    'user.tuansharedetailb': { couponInfo?: unknown } | null
    'user.tuanshareuserlist': CountedList<CouponClaim> | null
    'user.tuanUser': CountedList<GroupMember> | null
    'user.tuanCouponList': CountedList<IssuedCoupon> | null
  }

  interface RequestParams {
    'coupon.couponMore': { status: Numeric; type: Numeric }
    'user.cardList': { page: Numeric; status: Numeric }
    'user.ticketList': { page: Numeric; is_ok: Numeric; status: Numeric }
    'user.myTuanzCoupon': { page: Numeric; page_num: Numeric; status: Numeric }
    'user.getStCard': { qrcode: string }
    'user.goodInfoFormTicket': { coupon_code: string }
    'coupon.couponThirdAll': { status: Numeric }
    'coupon.getPigOrderList': { pigid: Numeric }
    'coupon.getPigOrderDetai': { pig_order_id: Numeric }
    'cattel.bangNiuShare': { serviceId: Numeric }
    'user.tuansharelist': { status: Numeric; page: Numeric }
    'user.tuansharedetail': { id: Numeric }
    'user.tuansharedetailb': { id: Numeric }
    'user.tuanshareuserlist': { status: Numeric; page: Numeric; id: Numeric }
    'user.tuanUser': { page_num: Numeric; page: Numeric }
    'user.tuanCouponList': { page_num: Numeric; page: Numeric }
    'coupon.userList': { type: Numeric; status: Numeric }
    'coupon.userList_zf': { status: Numeric }
    'user.tuanshareadd': { title: string; money: Numeric }
    'user.tuanshareedit': { id: Numeric; status: Numeric }
    'user.tuansharelingqu': { id: Numeric }
    'user.tuanFaquana': { mobile: string; coupon_money: string }
    'user.addTicket': { coupon_code: string; jiaoyan_code: string }
    'user.addCard': { card_no: string; card_key: string }
    'coupon.useCoupon': { card_id: Numeric }
  }

  interface PaymentParams {
    storedCards: {
      order_type: typeof OrderKind.storedCard
      merchant_id: Numeric
      /** Value of each card in yuan. */
      card_money: Numeric
      card_num: Numeric
      openid: string
    }
  }
}
