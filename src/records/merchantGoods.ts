import type { Numeric } from '@/common/numeric'
import type { ListedProduct } from './listedProduct'
import type { ShopRecord } from './merchant'

/** A goods or service that a merchant sells. Amounts are yuan. */
export interface MerchantGoodsRecord extends ListedProduct {
  merchant_message_id?: Numeric
  /** Comes in lists with goods of several merchants, and with a single goods. */
  merchant?: ShopRecord & { user_id?: number }
  /** The merchant's own class of it. */
  classify_id?: Numeric
  /** The same with its name, for the merchant himself. */
  classify?: NamedCategory | null
  /** The platform's classes; with their names where one goods is asked for. */
  classify_one?: Numeric | NamedCategory | null
  classify_two?: Numeric | NamedCategory | null
  /** 1 ordinary, 2 flash sale, 3 shared, 4 ordered ahead, 5 bought in groups, 6 of the day, 7 gifts. */
  goods_type?: Numeric
  /** Its place in the list of brands, counted from 1. */
  brand?: Numeric
  /** What the operator says of it: 1 under review, 2 refused, 3 approved. */
  status?: Numeric
  /** 1 on the shelf, 2 off it. */
  good_shelves_status?: Numeric
  create_time?: string
  good_img_thumbnail?: string
  /** How it reaches the customer, joined with "/": 邮寄, 到店, 上门. */
  good_service?: string
  /** Larger numbers stand first; the second is for goods of the day. */
  sort?: Numeric
  jingxuan_sort?: Numeric
  good_introduce?: string
  good_imgb?: string[]
  goods_video?: string
  /** HTML */
  good_details?: string
  /** Where its origin can be read. */
  goods_product_url?: string
  /** 元 is the price of a piece; anything else is what the price is for. */
  good_price_unit?: string
  /** Above 0 while a promotion runs. */
  activity_price?: Numeric
  /** Price, begin and end (Unix seconds) of the flash sale. */
  kill_price?: Numeric
  start_time?: Numeric
  end_time?: Numeric
  /** Of goods that can be ordered before there are any. */
  advance_price?: Numeric
  /** A second line of words below the goods' name. */
  name?: string
  good_stock?: Numeric
  /** 1: whoever shares it earns `share_scale` percent of the price. */
  is_share?: Numeric
  share_scale?: Numeric
  /** 1 a goods, 2 a person who offers a service. */
  is_goods?: Numeric
  /** Variants: under the first name in lists, under the second where one goods is asked for. */
  goodNorm?: GoodsNorm[] | null
  norm?: GoodsNorm[] | null
  /** The variant that a card stands for. */
  norm_name?: string
  /** 1: shows the table of the fields below. */
  specs_status?: Numeric
  net_content?: string
  quality_time?: string
  production_license?: string
  product_number?: string
  category?: string
  packing?: string
  specs?: string
}

export interface NamedCategory {
  id?: Numeric
  name?: string
}

/** One variant of a goods. */
export interface GoodsNorm {
  id?: Numeric
  name?: string
  price?: Numeric
  /** The least one can order. */
  start_num?: Numeric
  inventory?: Numeric
  activity_price?: Numeric
}

/** One of a merchant's own classes, in the order in which his shop shows them. */
export interface ShopClassRecord {
  id?: Numeric
  name?: string
  classify_img?: string
  sort?: Numeric
  status?: Numeric
}

/** One goods, in one variant, in the user's cart at a merchant. */
export interface ShopCartRow {
  id?: Numeric
  user_id?: Numeric
  merchant_message_id?: Numeric
  good_id?: Numeric
  /** 0 or empty for goods without variants. */
  norm_id?: Numeric | null
  good_num?: Numeric
  norm?: GoodsNorm | null
  /** Who shared the goods with the user. */
  distribution_id?: Numeric
  /** Of the mall alone: its goods, as the app wrote it. */
  data?: string | null
}

/** A goods that skips the cart: the store's `oneGood` holds a list of just one. */
export interface BuyNowLine extends ShopCartRow {
  id: 0
  goods: null
  kill_price?: Numeric
}
