import type { Numeric } from '@/common/numeric'
import type { PlatformCoupon } from '@/records/coupon'

/** A card with money on it, for the shops that take them. */
export interface StoredValueCard {
  card_no?: Numeric
  /** In yuan. */
  balance?: Numeric
}

/** A card that stands for one goods. */
export interface GoodsTicket {
  coupon_code?: string
  coupon_name?: string
  /** The order that it was exchanged in; 0 as long as there is none. */
  use_order_id?: Numeric
}

/** A coupon from a group leader. */
export interface GroupCoupon {
  id?: Numeric
  /** In yuan. */
  coupon_money?: Numeric
  merchant_id?: Numeric
}

/** An order that was paid with a pickup card. Amounts are yuan. */
export interface SettlementOrder {
  id?: Numeric
  order_number?: string
  /** The shop that took it. */
  omerchant_name?: string
  order_pay_way?: string
  /** Unix seconds. */
  pay_time?: Numeric
  now_money?: Numeric
  /** What was paid on top of the card. */
  order_price?: Numeric
}

export interface Counted<Row> {
  list?: Row[] | null
  count?: Numeric
}

/** What a group leader or dealer is known by. Others have none of it. */
export interface PromotionCode {
  /** The QR code, a picture of the server's. */
  code_url?: string
  service_name?: string
  top_name?: string
}

/** A group leader's link, from which everybody can claim one coupon. */
export interface GroupLink {
  id?: number
  title?: string
  /** What each coupon is worth, in yuan. */
  money?: Numeric
  create_at?: string
}

/** Somebody who has claimed a coupon. */
export interface Claim {
  mobile?: string
  create_time?: string
}

/** Somebody whom a group leader looks after. */
export interface GroupMember {
  image?: string
  user_nickname?: string
  mobile?: string
}

export interface IssuedCoupon {
  id?: number
  mobile?: string
  coupon_money?: Numeric
  create_time?: string
  /** 1 used. */
  status?: Numeric
  use_time?: string
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.userList': Counted<unknown> | null
    'coupon.userList_zf': Counted<unknown> | null
    /** With the pickup vouchers come the numbers of the other kinds: stored-value cards, goods cards, group coupons. */
    'coupon.couponMore': (Counted<PlatformCoupon> & { countc?: Numeric; countt?: Numeric; countd?: Numeric }) | null
    'user.cardList': Counted<StoredValueCard> | null
    'user.ticketList': Counted<GoodsTicket> | null
    'user.myTuanzCoupon': Counted<GroupCoupon> | null
    'user.getStCard': { card_no?: string; card_key?: string } | null
    /** The goods that a goods card stands for. */
    'user.goodInfoFormTicket': { id?: number } | null
    'coupon.couponThirdAll': {
      /** Orders paid with the cards, and their sum in yuan. */
      pigOrder?: Numeric
      pigOrderMoney?: Numeric
      list?: PlatformCoupon[] | null
    } | null
    'coupon.getPigOrderList': SettlementOrder[] | null
    'coupon.getPigOrderDetai': SettlementOrder | null
    /** On a refusal: whom the user belongs to already. */
    'cattel.bangNiuShare': { service_name?: string; service_login_name?: string } | null
    'cattel.getShareImg': PromotionCode | null
    'user.tuansharelist': Counted<GroupLink> | null
    'user.tuansharedetail': GroupLink | null
    /** `couponInfo` once the user has claimed his coupon. */
    'user.tuansharedetailb': { couponInfo?: unknown } | null
    'user.tuanshareuserlist': Counted<Claim> | null
    'user.tuanUser': Counted<GroupMember> | null
    'user.tuanCouponList': Counted<IssuedCoupon> | null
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
