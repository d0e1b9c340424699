import type { Numeric } from '@/common/numeric'
import type { MerchantProduct } from '@/records/merchantProduct'

/** A product category of the New Year festival. */
export interface FestivalCategory {
  id?: number
  name?: string
  classify_img?: string
  /** Page that the category opens. Without a URL, it opens a list of its products. */
  url?: string | null
}

declare module '@/api/replies' {
  interface Replies {
    /** `url` is the page to open when the user taps a product. Without a URL, the tap opens the list of flash sales. */
    'user.get_kill_goodList': { result?: (MerchantProduct & { url?: string })[] | null } | null
    'merchant.year_goods': {
      classify?: FestivalCategory[] | null
      /** Products that the operator recommends today. */
      jingxuan?: MerchantProduct[] | null
      /** The requested page of festival products. */
      year_goods?: MerchantProduct[] | null
    } | null
    'merchant.goods_type': MerchantProduct[] | null
    'merchant.goods_classify': MerchantProduct[] | null
  }

  interface RequestParams {
    /** `now_time` is the last second of the day whose flash sale products to load, as a Unix time. */
    'user.get_kill_goodList': { keywords?: string; page: Numeric; now_time: Numeric }
    'merchant.year_goods': { page: Numeric; keywords: string }
    'merchant.goods_type': { goods_type: Numeric; page: Numeric; keywords: string }
    'coupon.getUserStatusEnd': { batch: Numeric }
    'coupon.checkUserConsumeEnd': { batch: Numeric }
    'couponMore.nowBatchStatus': { batchId: Numeric }
    'ConsumeSubscribe.changeNum': { xx: string }
    'coupon.lookSubscribeEnd': { cid: string; batch: Numeric }
    'couponMore.subscribeFromBatchId': { batchId: Numeric }
    'couponMore.lookThirdsubscribeFromBatchId': { batchId: Numeric }
    'couponMore.getThirdsubscribeFromBatchId': { batchId: Numeric }
    'couponMore.subscribeFromBatchIdNoToken': { batchId: Numeric; phone: string }
    'couponMore.lookThirdsubscribeFromBatchIdNoToken': { batchId: Numeric; phone: string }
    'couponMore.getThirdsubscribeFromBatchIdNoToken': { batchId: Numeric; phone: string }
    'coupon.upSubscribeEnd': { consume_typeid: Numeric; batch: Numeric }
    'merchant.goods_classify': { id: Numeric; page: Numeric; keywords: string }
  }
}
