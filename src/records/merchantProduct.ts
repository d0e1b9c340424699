import type { Numeric } from '@/common/numeric'
import type { ListedProduct } from './listedProduct'
import type { ShopRecord } from './merchant'

/** A product or service that a merchant sells. Amounts are in yuan. */
export interface MerchantProduct extends ListedProduct {
  /** Id of the shop that sells the product. */
  merchant_message_id?: Numeric
  /** The shop that sells the product. Missing in lists that only contain products of one shop. */
  merchant?: ShopRecord & { user_id?: number }
  /** Id of the product's category within the shop. */
  classify_id?: Numeric
  /** The product's category within the shop. Only the merchant's own product list contains this field. */
  classify?: NamedCategory | null
  /** Main category on the platform: an id in lists, an object if a single product was requested. */
  classify_one?: Numeric | NamedCategory | null
  /** Subcategory on the platform: an id in lists, an object if a single product was requested. */
  classify_two?: Numeric | NamedCategory | null
  /**
   * Type of the product. 1: ordinary product, 2: flash sale, 3: product with a commission for sharing, 4: pre-order,
   * 5: group purchase, 6: daily pick, 7: gift.
   */
  goods_type?: Numeric
  /** Position of the product's brand in the list of brands, starting at 1. */
  brand?: Numeric
  /** The operator's review of the product. 1: under review, 2: refused, 3: approved. */
  status?: Numeric
  /** 1: on sale, 2: taken off sale. */
  good_shelves_status?: Numeric
  create_time?: string
  good_img_thumbnail?: string
  /** How customers receive the product: 邮寄 (by post), 到店 (in the shop) or 上门 (at home), separated by "/". */
  good_service?: string
  /** Products with a higher number come first in lists. */
  sort?: Numeric
  /** Daily picks with a higher number come first in lists. */
  jingxuan_sort?: Numeric
  good_introduce?: string
  /** Images for the carousel on the product page. */
  good_imgb?: string[]
  goods_video?: string
  /** Product description as HTML. */
  good_details?: string
  /** Link to a page about the product's origin. */
  goods_product_url?: string
  /** Unit that the price refers to, such as 小时 (hour). 元 means that the price is for one piece. */
  good_price_unit?: string
  /** Special price during a promotion. 0: no promotion. */
  activity_price?: Numeric
  /** Flash sale price. */
  kill_price?: Numeric
  /** Start of the flash sale, in Unix seconds. */
  start_time?: Numeric
  /** End of the flash sale, in Unix seconds. */
  end_time?: Numeric
  /** Price for pre-orders. */
  advance_price?: Numeric
  /** Subtitle, shown below `good_name`. */
  name?: string
  /** Number of units in stock. */
  good_stock?: Numeric
  /** 1: users who share the product earn `share_scale` percent of its price when somebody buys it. */
  is_share?: Numeric
  share_scale?: Numeric
  /** 1: product, 2: a person who offers a service. */
  is_goods?: Numeric
  /** The product's variants. Only set in replies that contain a list of products. */
  goodNorm?: MerchantProductVariant[] | null
  /** The product's variants. Only set in replies that contain a single product. */
  norm?: MerchantProductVariant[] | null
  /** Name of the variant that a product card can be exchanged for. Only set when the user orders with such a card. */
  norm_name?: string
  /** 1: the product page shows the packaging details below in a table. */
  specs_status?: Numeric
  /** Packaging detail: net weight or volume. */
  net_content?: string
  /** Packaging detail: shelf life. */
  quality_time?: string
  /** Packaging detail: number of the production licence. */
  production_license?: string
  /** Packaging detail: number of the standard that the product complies with. */
  product_number?: string
  /** Packaging detail: type of product. */
  category?: string
  /** Packaging detail: type of packaging. */
  packing?: string
  /** Packaging detail: size. */
  specs?: string
}

export interface NamedCategory {
  id?: Numeric
  name?: string
}

/** A variant of a merchant's product, such as a size or colour. */
export interface MerchantProductVariant {
  id?: Numeric
  name?: string
  price?: Numeric
  /** Minimum quantity per order. */
  start_num?: Numeric
  /** Number of units in stock. */
  inventory?: Numeric
  /** Special price during a promotion. */
  activity_price?: Numeric
}

/** A product category that a merchant has created for the shop. */
export interface ShopCategory {
  id?: Numeric
  name?: string
  classify_img?: string
  sort?: Numeric
  status?: Numeric
}

/** One product variant in the user's cart for a shop. */
export interface ShopCartRow {
  id?: Numeric
  user_id?: Numeric
  merchant_message_id?: Numeric
  /** Id of the product. */
  good_id?: Numeric
  /** Id of the variant. 0 or empty for products without variants. */
  norm_id?: Numeric | null
  /** Quantity. */
  good_num?: Numeric
  norm?: MerchantProductVariant | null
  /** Id of the user who shared the product with the buyer and earns a commission. */
  distribution_id?: Numeric
  /** Mall cart only: JSON text of the product, as sent by the app when the user added it to the cart. */
  data?: string | null
}

/** A product that the user buys without adding it to the cart. The order page reads it from `store.oneGood`. */
export interface BuyNowLine extends ShopCartRow {
  id: 0
  goods: null
  kill_price?: Numeric
}
