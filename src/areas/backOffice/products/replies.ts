import type { Numeric } from '@/common/numeric'
import type { MerchantProductVariant, MerchantProduct, ShopCategory } from '@/records/merchantProduct'

declare module '@/api/replies' {
  interface Replies {
    /** All products of the user's shop, including products that the operator hasn't approved. */
    'merchant.GoodList': MerchantProduct[] | null
    'merchant.ClassifyList': ShopCategory[] | null
    /** The added variant, which now has an ID. */
    'merchant.addNorm': MerchantProductVariant | null
    /** Path of the uploaded picture. */
    'merchant.GoodAddimg': string | null
    /** All brands. Products refer to a brand by its position in this list, starting at 1. */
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
