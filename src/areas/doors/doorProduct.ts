import type { Numeric } from '@/common/numeric'

/** A door supplier or one of its brands. Each API method returns only some of these fields. */
export interface DoorSupplierRecord {
  id?: Numeric
  merchant_name?: string
  merchant_abbreviation_name?: string
  merchant_img?: string
  /** 1: dealers buy on credit, 2: doors are made to order, 3: dealers reserve doors from stock. */
  merchant_type?: Numeric
  merchant_phone?: string
  merchant_introduce?: string
  /** Description as HTML. */
  merchant_detail?: string
  merchant_address?: string
  /** Image paths, separated by commas. */
  merchant_imgs?: string
  /** A few of the supplier's products. Only present in lists of suppliers. */
  goods?: { good_img_thumbnail?: string; min_price?: Numeric }[] | null
}

/** A supplier's store with its product categories and products. */
export interface DoorStore {
  merchantInfo?: DoorSupplierRecord | null
  goodCate?: { id?: Numeric; title?: string }[] | null
  goods?: ListedDoorProduct[] | null
}

/** A product in a list. */
export interface ListedDoorProduct {
  id?: Numeric
  good_name?: string
  good_img_thumbnail?: string
  price?: Numeric
}

/** Variant of a door product, such as a size or finish. */
export interface DoorVariant {
  id?: Numeric
  good_id?: Numeric
  name?: string
  price?: Numeric
  /** Deposit for one unit, in yuan. */
  start_num?: Numeric
  /** Number of units in stock, or "无限大" (unlimited). */
  inventory?: Numeric
}

/** A product with all details. */
export interface DoorProduct extends Omit<ListedDoorProduct, 'price'> {
  good_img?: string[] | null
  /** Picture of the available materials and colours. */
  good_img_thumbnailb?: string
  min_price?: Numeric
  max_price?: Numeric
  good_price?: Numeric
  goods_product?: string
  /** Description as HTML. */
  good_details?: string
  /** Shipping fee for one unit, in yuan. */
  postage?: Numeric
  inventory?: Numeric
  /** The product's variants. */
  norm?: DoorVariant[] | null
  orderDiscuss?: DoorReview[] | null
  merchantInfo?: DoorSupplierRecord | null
}

/** A buyer's review of a product. */
export interface DoorReview {
  user_nickname?: string
  discuss_time?: string
  good_name?: string
  content?: string
  /** Photo paths, separated by commas, or by "|" in older reviews. */
  discuss_img?: string
}

/** The user's cart at one supplier. */
export interface DoorCart {
  merchant_info?: DoorSupplierRecord | null
  list?: DoorCartLine[] | null
}
export interface DoorCartLine {
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
  good_name?: string
  good_img_thumbnail?: string
  norm_name?: string
  price?: Numeric
  /** Deposit for one unit, in yuan. */
  start_num?: Numeric
  /** Shipping fee for one unit, in yuan. */
  postage?: Numeric
  /** Quantity in the cart. */
  good_num?: Numeric
  /** Number of units in stock, or "无限大" (unlimited). */
  inventory?: Numeric
}

/** A contract that dealers have to sign before they can buy from a supplier. */
export interface DoorContract {
  id?: Numeric
  title?: string
  /** The contract as HTML. */
  content?: string
}
