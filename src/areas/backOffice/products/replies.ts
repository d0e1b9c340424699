import type { Numeric } from '@/common/numeric'
import type { MerchantProductVariant, MerchantProduct, ShopCategory } from '@/records/merchantProduct'

/** The fields of a product. There are two product forms, and each sends only some of the fields. */
interface ProductParams {
  merchant_message_id: Numeric
  good_name?: string
  /** Stored paths, or data URLs of new pictures. */
  good_img?: string
  good_img_thumbnail?: string
  goods_video?: string
  good_price?: string
  good_price_unit?: string
  good_stock?: string
  good_introduce?: string
  good_shelves_status?: Numeric
  classify_one?: string
  classify_two?: string
  classify_id?: string

  // Only in `ProductForm`
  goods_type?: string
  activity_price?: string
  kill_price?: string
  advance_price?: string
  start_time?: Numeric
  end_time?: Numeric
  sort?: string
  jingxuan_sort?: string
  is_goods?: string
  brand?: string
  is_share?: string
  share_scale?: string
  specs_status?: string
  net_content?: string
  quality_time?: string
  production_license?: string
  product_number?: string
  category?: string
  packing?: string
  specs?: string

  // Only in `RichTextProductForm`
  good_details?: string
  good_service?: string
  goods_product_url?: string
}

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
    'merchant.GoodAdd': ProductParams & { norm: MerchantProductVariant[] }
    'merchant.GoodEditor': ProductParams & { id: Numeric }
  }
}
