import type { Numeric } from '@/common/numeric'
import type { ShopRecord } from './merchant'
import type { MerchantGoodsRecord } from './merchantGoods'

/** A merchant's goods that the user has looked at. */
export interface ViewedProduct {
  id?: Numeric
  merchant_name?: string
  good?: MerchantGoodsRecord | null
}

/** A goods among the user's favourites. */
export interface FavouriteProduct extends ViewedProduct {
  good_id?: Numeric
  /** 1 a merchant's; any other a goods of the mall, whose numbers are others. */
  type?: Numeric
  /** Of the mall's goods, as the app wrote it: cover, title, price in cents, sale, type. */
  data?: string | null
}

/** A shop among them, with some of what it sells. */
export interface FavouriteShop {
  id?: Numeric
  merchant_message_id?: Numeric
  merchant?: ShopRecord | null
  good?: MerchantGoodsRecord[] | null
}
