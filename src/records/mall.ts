/** Prices in a supplier's records are whole cents. */
export interface MallPrices {
  guide_price?: number | string
  /** The former price. */
  market_price?: number | string
  /** What people who resell pay, before their margin. */
  agreement_price?: number | string
}

/** A class of the platform mall. */
export interface MallCategory {
  third_id?: number
  name?: string
  classify_img?: string
}

/** A goods of the platform mall as lists carry it. */
export interface MallGoodsRow {
  id?: number
  /** The supplier's number of it. */
  third_id?: number
  /** 1 from a supplier, 2 the platform's own. */
  type?: number
  /** JSON text of the supplier's record, prices included. */
  api_data?: string
  /** Resale margin in percent. */
  profit?: number | string
  sale?: number
  /** How many there are and how many went, as "200#80". */
  sell_num?: string
  thirdGoods?: { sale?: number } | null
}

/** One thing to choose of a goods: a size, a colour. */
export interface MallSkuOption extends MallPrices {
  id?: number | string
  image?: string
  spec_value_names?: string
  stock?: number
}

/** A goods of the platform mall with everything that its page shows. */
export interface MallGoodsDetail extends MallPrices {
  id?: number
  cover?: string
  covers?: string[] | null
  title?: string
  old_goods_title?: string
  /** HTML. */
  description?: string
  stock?: number
  /** Freight of one, in yuan; only for the platform's own goods. */
  transport?: number | string
  specs?: { options?: MallSkuOption[] | null } | null
  sale?: number
  thirdGoods?: {
    sale?: number
    /** What members pay, in percent of the price. */
    lv_discount?: number | string
    /** Resale margin in percent. */
    profit?: number | string
    /** How much of one may be paid with platform coupons, in yuan. */
    coupon_limit?: number | string
    merchant_id?: number | null
  } | null
}

/** One goods of a purchase: what the cart keeps and what is ordered. Amounts are yuan. */
export interface MallGoodsLine {
  /** The chosen option; empty when there is nothing to choose. */
  sku: string | number
  num: number
  cover?: string
  sku_name?: string
  title?: string
  /** How many there are. */
  max?: number
  price: string
  /** The number under which the goods is opened. */
  goods_id: string | number
  type: string | number
  transport: string | number
  merchant_id: number | null
  /** What a member saves on one. */
  member_price?: string
  member_discount?: number
  /** How much of one may be paid with platform coupons. */
  coupon?: number
  /** The user's coupon for just this goods. */
  single_coupon?: number | string
  single_coupon_money?: number | string
  /** Bought to be resold. */
  is_sell?: 1
}

/** What suppliers want for sending, each for some of the goods: cents. */
export type ShippingFees = ({ freight?: number | string } | null)[]

/** A coupon for just one goods that the server found for the lines of the cart. */
export interface CartCoupon {
  id?: number
  coupon_money?: number | string
}

/** A coupon for just one goods, as its page offers it. */
export interface ProductCoupon {
  goods?: { single_money?: number | string; single_coupon?: number } | null
  /** 1 when the user holds it. */
  coupon?: number
  detail?: { id?: number; over_time?: number } | null
}

/** What a buyer says of a goods of the mall. */
export interface MallComment {
  id?: number
  /** The writer's face. */
  image?: string
  user_nickname?: string
  mobile?: string
  create_time?: string
  discuss_star?: number | string
  discuss_content?: string
}
