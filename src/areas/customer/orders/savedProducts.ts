import { parseJson, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { FavouriteProduct, ViewedProduct } from '@/records/favourites'
import { push } from '@/runtime'

/** Product in the user's favourites or browsing history. */
export interface SavedProduct {
  /** ID of the entry in the favourites or the browsing history, not of the product. */
  id?: Numeric
  shop?: string
  picture?: string
  name?: string
  text?: string
  price?: Numeric
  unit?: string
  sold?: Numeric
  open: () => unknown
}

/** Opens the page of a product that a shop sells. */
export const openShopProduct = (id?: Numeric) => push('pages/merchant/commodity/commodity', { id })

/** Converts a product from the browsing history, or a favourite product from a shop. Both have the same fields. */
export const toSavedProduct = ({ id, merchant_name, good }: ViewedProduct): SavedProduct => ({
  id,
  shop: merchant_name,
  picture: good?.good_img,
  name: good?.good_name,
  text: good?.good_introduce,
  price: good?.good_price,
  unit: good?.good_price_unit,
  sold: good?.good_sales_num,
  open: () => openShopProduct(good?.id),
})

/** Product data that the app saved with a favourite from the platform's mall. */
interface MallProduct {
  cover?: string
  title?: string
  /** Price in cents. */
  price?: Numeric
  sale?: Numeric
  type?: Numeric
}

/** Converts a favourite, which is a product from a shop or from the platform's mall. */
export function convertFavouriteToSavedProduct(favourite: FavouriteProduct): SavedProduct {
  const isShopProduct = Number(favourite.type) === 1
  if (isShopProduct) return toSavedProduct(favourite)
  const { cover, title, price, sale, type } = parseJson<MallProduct>(favourite.data) ?? {}
  return {
    id: favourite.id,
    shop: 'Lumaro商城',
    picture: cover,
    name: title,
    price: toYuan(Number(price) || 0),
    sold: sale,
    open: () => push('pages/third_goods/goods/goods', { id: favourite.good_id, type }),
  }
}

/** Formats the unit that follows a price, such as "元/斤" (yuan per 500 g). Without a unit, the result is just "元". */
export function formatPriceUnit(unit?: string) {
  const name = toText(unit)
  return name && name !== '元' ? `元/${name}` : '元'
}
