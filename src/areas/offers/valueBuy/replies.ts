import type { Numeric } from '@/common/numeric'
import type { CityVoucher, CouponRecord, UserCoupon } from '@/records/coupon'
import type { MerchantListRow } from '@/records/merchant'

type Coupons = { list?: CouponRecord[] | null } | null

/** A shop with the coupons that it sells. */
export interface CouponShop extends MerchantListRow {
  coupon?: CouponRecord[] | null
}

/** A shop that takes the city's vouchers. */
interface CampaignShop {
  id?: number
  merchant_name?: string
  merchant_address?: string
  img?: string
}

declare module '@/api/replies' {
  interface Replies {
    'coupon.NewIndexList': Coupons
    'coupon.IndexList': Coupons
    /** Names of the classes by their codes. */
    'coupon.getClassify': { classify?: Record<string, string> | null } | null
    'coupon.coupon_merchant_list': CouponShop[] | null
    'coupon.getMerchantEnd': CampaignShop[] | null
    'coupon.detail': CouponRecord | null
    'coupon.CouponDetail': { list?: UserCoupon | null } | null
    'coupon.CouponDetail_zf': { list?: CityVoucher | null } | null
    /** Where vouchers for money back are taken. */
    'coupon.getBigBusiness': { title?: string; list?: string[] | null } | null
    /** How vouchers are used: first those for money back, then the others. */
    'coupon.getArticle': { content?: string }[] | null
    /** What a shop finds by the code that a customer reads out. */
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
