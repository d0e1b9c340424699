import type { Numeric } from '@/common/numeric'

/** What the farm has left, and how its animals are. Amounts are in 斤 (500 g). */
export interface FarmFeedOverview {
  /** Who feeds. */
  guanliyuan?: string
  guanliyuan_phone?: Numeric
  merchant_name?: string
  merchant_img?: string
  merchant_sketch?: string
  /** Concentrate, hay and silage. */
  siliao?: Numeric
  gancao?: Numeric
  qingzhu?: Numeric
  niuAll?: Numeric
  niuHealth?: Numeric
  niuNoHealth?: Numeric
}

interface FeedLine {
  good_img_thumbnail?: string
  good_name?: string
  /** Yuan for each unit. */
  good_price?: Numeric
  good_price_unit?: string
  order_num?: Numeric
}

/** Feed that was ordered and is still to be paid. */
export interface FeedOrder {
  id?: number
  /** The seller. */
  merchant_name?: { merchant_name?: string } | null
  good?: FeedLine[] | null
  /** To pay by bank transfer, and to pay here; in yuan. */
  deposit?: Numeric
  order_price?: Numeric
  /** Id of its delivery address. */
  order_address?: Numeric
}
