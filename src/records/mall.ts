/** Prices of a mall product, in cents. Most other amounts from the server are in yuan. */
export interface MallPrices {
  /** Regular price. */
  guide_price?: number | string
  /** Former price, shown crossed out. */
  market_price?: number | string
  /** Purchase price for resellers, before their margin is added. */
  agreement_price?: number | string
}

/** A product category of the platform's mall. */
export interface MallCategory {
  third_id?: number
  name?: string
  classify_img?: string
}

/** A mall product in a product list. */
export interface ListedMallProduct {
  id?: number
  /** Product id in the supplier's catalogue. */
  third_id?: number
  /** 1: sold by an external supplier, 2: sold by the platform itself. */
  type?: number
  /** The supplier's product data as JSON text, including the prices. */
  api_data?: string
  /** Reseller's margin, as a percentage of the purchase price. */
  profit?: number | string
  /** Number of units sold. */
  sale?: number
  /** Limited offers: the total number of units and the number of units sold, such as "200#80". */
  sell_num?: string
  thirdGoods?: { sale?: number } | null
}

/** A variant of a mall product, such as a size or colour. */
export interface MallProductVariant extends MallPrices {
  id?: number | string
  image?: string
  /** Name of the variant. */
  spec_value_names?: string
  stock?: number
}

/** A mall product with all data that its product page shows. */
export interface MallProductDetails extends MallPrices {
  id?: number
  cover?: string
  covers?: string[] | null
  title?: string
  /** Second title, shown as the description when a user shares a link to the product. */
  old_goods_title?: string
  /** Product description as HTML. */
  description?: string
  stock?: number
  /** Shipping fee per unit, in yuan. Only products sold by the platform itself have this field. */
  transport?: number | string
  /** Variants. Missing if the product has only one variant. */
  specs?: { options?: MallProductVariant[] | null } | null
  sale?: number
  thirdGoods?: {
    sale?: number
    /** Price for platform members, as a percentage of the regular price. */
    lv_discount?: number | string
    /** Reseller's margin, as a percentage of the purchase price. */
    profit?: number | string
    /** Maximum amount per unit that customers can pay with platform coupons, in yuan. */
    coupon_limit?: number | string
    merchant_id?: number | null
  } | null
}

/** One product in the mall cart or in a mall order. Amounts are in yuan. */
export interface MallCartLine {
  /** Id of the chosen variant, or an empty string if the product has only one variant. */
  sku: string | number
  /** Quantity. */
  num: number
  cover?: string
  sku_name?: string
  title?: string
  /** Number of units in stock, which limits the quantity. */
  max?: number
  /** Price per unit. */
  price: string
  /** Product id. For products of an external supplier, this is the id in the supplier's catalogue. */
  goods_id: string | number
  type: string | number
  /** Shipping fee per unit. Empty for products of an external supplier. */
  transport: string | number
  merchant_id: number | null
  /** Amount per unit that a platform member saves, despite the field's name. */
  member_price?: string
  /** Price for platform members, as a percentage of the regular price. */
  member_discount?: number
  /** Maximum amount per unit that the customer can pay with platform coupons. */
  coupon?: number
  /** Id of the customer's coupon that is only valid for this product. */
  single_coupon?: number | string
  single_coupon_money?: number | string
  /** 1: the customer buys the product to resell it. */
  is_sell?: 1
}

/** Shipping fees of the external suppliers for a mall order, in cents. Each fee covers some of the ordered products. */
export type ShippingFees = ({ freight?: number | string } | null)[]

/** A coupon that is only valid for one product in the mall cart. */
export interface CartCoupon {
  id?: number
  coupon_money?: number | string
}

/** A coupon offered on the page of a mall product, and only valid for that product. */
export interface ProductCoupon {
  goods?: { single_money?: number | string; single_coupon?: number } | null
  /** 1: the user already has the coupon. */
  coupon?: number
  detail?: { id?: number; over_time?: number } | null
}

/** A customer's review of a mall product. */
export interface MallComment {
  id?: number
  /** The customer's avatar. */
  image?: string
  user_nickname?: string
  mobile?: string
  create_time?: string
  discuss_star?: number | string
  discuss_content?: string
}
