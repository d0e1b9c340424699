import type { Numeric } from '@/common/numeric'
import type { CityVoucher, CouponRecord, UserCoupon } from '@/records/coupon'
import type { MerchantListRow } from '@/records/merchant'

type CouponList = { list?: CouponRecord[] | null } | null

/** A shop and the coupons that it sells. */
export interface CouponShop extends MerchantListRow {
  coupon?: CouponRecord[] | null
}

/** A shop that accepts city vouchers. */
interface CampaignShop {
  id?: number
  merchant_name?: string
  merchant_address?: string
  img?: string
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.NewIndexList': CouponList
    'coupon.IndexList': CouponList
    /** Names of the coupon categories, keyed by category code. */
    'coupon.getClassify': { classify?: Record<string, string> | null } | null
    'coupon.coupon_merchant_list': CouponShop[] | null
    'coupon.getMerchantEnd': CampaignShop[] | null
    'coupon.detail': CouponRecord | null
    'coupon.CouponDetail': { list?: UserCoupon | null } | null
    'coupon.CouponDetail_zf': { list?: CityVoucher | null } | null
    /** Supermarkets that accept cashback vouchers, with a heading for the list. */
    'coupon.getBigBusiness': { title?: string; list?: string[] | null } | null
    /** Terms of use as HTML. The first element is for cashback vouchers, the second for all other city vouchers. */
    'coupon.getArticle': { content?: string }[] | null
    /** The customer's coupon that matches the redemption code entered by the merchant. */
    'coupon.getCouponGood': { status?: number; coupon?: CouponRecord | null } | null
    'coupon.checkConsume': ({ title?: string } & CityVoucher) | null
  }

  interface RequestParams {
    'coupon.NewIndexList': { classify: Numeric; coupon_title: string; page?: Numeric }
    'coupon.IndexList': { classify?: string; keywords?: string }
    'coupon.coupon_merchant_list': { classify: Numeric; merchant_name: string; page: Numeric }
    'coupon.getMerchantEnd': { page: Numeric; keyword: string; classify_one: Numeric; batch: Numeric }
    'coupon.detail': { coupon_id: Numeric }
    'coupon.CouponDetail': { card_id: Numeric }
    'coupon.CouponDetail_zf': { card_id: Numeric }
    'coupon.getCouponGood': { code: string; merchant_id?: Numeric }
    'coupon.checkConsume': { consume_id: Numeric }
    'coupon.CuponCom': { order_number?: string; merchant_id: Numeric; code: string; type: Numeric }
    'coupon.useScCoupon': { code: string; merchant_id: Numeric; consume_id: Numeric; user_id: Numeric }
  }
}
