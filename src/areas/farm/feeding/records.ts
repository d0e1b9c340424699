import type { Numeric } from '@/common/numeric'

/** The feed that a farm has left, and the health of its cattle. Amounts are in jin (500 g). */
export interface FarmFeedOverview {
  /** Name of the person who feeds the cattle. */
  guanliyuan?: string
  guanliyuan_phone?: Numeric
  merchant_name?: string
  merchant_img?: string
  merchant_sketch?: string
  /** Remaining amount of concentrate. */
  siliao?: Numeric
  /** Remaining amount of hay. */
  gancao?: Numeric
  /** Remaining amount of silage. */
  qingzhu?: Numeric
  niuAll?: Numeric
  niuHealth?: Numeric
  niuNoHealth?: Numeric
}

interface FeedOrderProduct {
  good_img_thumbnail?: string
  good_name?: string
  /** Price per unit in yuan. */
  good_price?: Numeric
  good_price_unit?: string
  /** Number of units that the farmer ordered. */
  order_num?: Numeric
}

/** An order of cattle feed that hasn't been paid yet. */
export interface FeedOrder {
  id?: number
  /** The shop that sells the feed. */
  merchant_name?: { merchant_name?: string } | null
  good?: FeedOrderProduct[] | null
  /** Amount in yuan for payment by bank transfer. */
  deposit?: Numeric
  /** Amount in yuan for payment in the app. */
  order_price?: Numeric
  /** ID of the delivery address. */
  order_address?: Numeric
}
