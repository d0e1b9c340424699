import type { Numeric } from '@/common/numeric'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'

/** A class of the festival's goods; `url` leads elsewhere than to their list. */
export interface FestivalClass {
  id?: number
  name?: string
  classify_img?: string
  url?: string | null
}

declare module '@/api/replies' {
  interface Replies {
    'user.get_kill_goodList': { result?: (MerchantGoodsRecord & { url?: string })[] | null } | null
    'merchant.year_goods': {
      classify?: FestivalClass[] | null
      /** What the operator recommends today. */
      jingxuan?: MerchantGoodsRecord[] | null
      /** One page of all the rest. */
      year_goods?: MerchantGoodsRecord[] | null
    } | null
    'merchant.goods_type': MerchantGoodsRecord[] | null
    'merchant.goods_classify': MerchantGoodsRecord[] | null
  }

  interface RequestParams {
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
  }
}
