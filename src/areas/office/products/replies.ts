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
}
