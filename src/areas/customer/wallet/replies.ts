import type { Numeric } from '@/common/numeric'
import type { PlatformCoupon } from '@/records/coupon'

/** Prepaid card that some shops accept. */
export interface StoredValueCard {
  card_no?: Numeric
  /** In yuan. */
  balance?: Numeric
}

/** Product card: a card that can be exchanged for a specific product. */
export interface ProductCardRecord {
  coupon_code?: string
  coupon_name?: string
  /** ID of the order in which the user exchanged the card, or 0 if the card is unused. */
  use_order_id?: Numeric
}

/** Coupon that the user received from a group leader. */
export interface GroupCoupon {
  id?: Numeric
  /** In yuan. */
  coupon_money?: Numeric
  merchant_id?: Numeric
}

/** Order that was paid for with a pickup card. Amounts are in yuan. */
export interface SettlementOrder {
  id?: Numeric
  order_number?: string
  /** Name of the shop that accepted the card. */
  omerchant_name?: string
  order_pay_way?: string
  /** Unix seconds. */
  pay_time?: Numeric
  now_money?: Numeric
  /** Amount that the user paid in addition to the card. */
  order_price?: Numeric
}

/** List with the total number of rows. */
export interface CountedList<Row> {
  list?: Row[] | null
  count?: Numeric
}

/** Promotion code of a group leader or dealer. For all other users, every field is missing. */
export interface PromotionCode {
  /** Stored path of the QR code picture, which the server has created. */
  code_url?: string
  service_name?: string
  top_name?: string
}

/** Link that a group leader shares. Each user can claim one coupon from it. */
export interface GroupLink {
  id?: number
  title?: string
  /** Value of each coupon in yuan. */
  money?: Numeric
  create_at?: string
}

/** Entry in the list of users who have claimed a coupon from a link. */
export interface CouponClaim {
  mobile?: string
  create_time?: string
}

/** Member of a group leader's group. */
export interface GroupMember {
  image?: string
  user_nickname?: string
  mobile?: string
}

/** Coupon that a group leader has given to a member. */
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
    /**
     * Besides the pickup vouchers, the server returns the number of the user's stored-value cards (`countc`), product
     * cards (`countt`) and group coupons (`countd`).
     */
    'coupon.couponMore': (CountedList<PlatformCoupon> & { countc?: Numeric; countt?: Numeric; countd?: Numeric }) | null
    'user.cardList': CountedList<StoredValueCard> | null
    'user.ticketList': CountedList<ProductCardRecord> | null
    'user.myTuanzCoupon': CountedList<GroupCoupon> | null
    'user.getStCard': { card_no?: string; card_key?: string } | null
    /** The product that a product card can be exchanged for. */
    'user.goodInfoFormTicket': { id?: number } | null
    'coupon.couponThirdAll': {
      /** Number of orders that were paid for with the cards. */
      pigOrder?: Numeric
      /** Total amount of these orders in yuan. */
      pigOrderMoney?: Numeric
      list?: PlatformCoupon[] | null
    } | null
    'coupon.getPigOrderList': SettlementOrder[] | null
    'coupon.getPigOrderDetai': SettlementOrder | null
    /** If the user already belongs to a service provider, the server refuses the request and returns that provider. */
    'cattel.bangNiuShare': { service_name?: string; service_login_name?: string } | null
    'cattel.getShareImg': PromotionCode | null
    'user.tuansharelist': CountedList<GroupLink> | null
    'user.tuansharedetail': GroupLink | null
    /** `couponInfo` is missing until the user has claimed a coupon from the link. */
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
}
