import type { Numeric } from '@/common/numeric'
import type { ShopRecord } from './merchant'
import type { MerchantProduct } from './merchantProduct'

/** A merchant's product in the user's browsing history. */
export interface ViewedProduct {
  /** Id of the history entry, not of the product. */
  id?: Numeric
  merchant_name?: string
  good?: MerchantProduct | null
}

/** A product that the user has saved as a favourite. */
export interface FavouriteProduct extends ViewedProduct {
  /** Id of the product. A mall product can have the same id as a merchant's product. */
  good_id?: Numeric
  /** 1: product of a merchant. Any other value: product of the platform's mall. */
  type?: Numeric
  /**
   * Mall products only: JSON text with the cover image, title, price in cents, number of units sold and product type.
   * The app sends this text when the user saves the product.
   */
  data?: string | null
}

/** A shop that the user has saved as a favourite. */
export interface FavouriteShop {
  /** Id of the favourite, not of the shop. */
  id?: Numeric
  /** Id of the shop. */
  merchant_message_id?: Numeric
  merchant?: ShopRecord | null
  /** Some of the shop's products. */
  good?: MerchantProduct[] | null
}
