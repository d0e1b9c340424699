import type { Numeric } from '@/common/numeric'

/** A farm's remaining feed, in jin (500 g), and how many of its animals are healthy or sick. */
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

/** An unpaid order for cattle feed. */
export interface FeedOrder {
  id?: number
  /** The shop that sells the feed. Its name is in the nested field. */
  merchant_name?: { merchant_name?: string } | null
  good?: FeedOrderProduct[] | null
  /** Amount due in yuan if the farmer pays by bank transfer. */
  deposit?: Numeric
  /** Amount due in yuan if the farmer pays in the app. */
  order_price?: Numeric
  /** ID of the delivery address. */
  order_address?: Numeric
}
