import type { Numeric } from '@/common/numeric'
import type { GoodsNorm, MerchantGoodsRecord, ShopClassRecord } from '@/records/merchantGoods'

declare module '@/api/replies' {
  interface Replies {
    /** All of a merchant's own goods, whatever became of their review. */
    'merchant.GoodList': MerchantGoodsRecord[] | null
    'merchant.ClassifyList': ShopClassRecord[] | null
    'merchant.addNorm': GoodsNorm | null
    /** Where the picture is kept. */
    'merchant.GoodAddimg': string | null
    /** A goods names its brand by the place in this list, counted from 1. */
    'user.getBrand': { brand_name?: string }[] | null
  }

  interface RequestParams {
    'merchant.GoodList': { merchant_message_id: Numeric; keyword?: string; page: Numeric }
    'merchant.ClassifyList': { merchant_message_id: Numeric; page: Numeric }
    'merchant.addNorm': { good_id: Numeric; start_num: Numeric; name: string; price: string; inventory: string }
    'merchant.GoodAddimg': { good_img: string }
    'merchant.ClassifyAdd': { merchant_message_id: Numeric; name: string; sort: Numeric; status: Numeric }
    'merchant.ClassifyDel': { id: Numeric }
    'merchant.GoodsOn': { id: Numeric; good_shelves_status: Numeric }
    'merchant.GoodDel': { id: Numeric }
    'merchant.delNorm': { id: Numeric }
    'merchant.ClassifyEditor': {
      id: Numeric
      merchant_message_id: Numeric
      name: string
      sort: Numeric
      status: Numeric
    }
  }
}
