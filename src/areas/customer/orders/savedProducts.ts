import { parseJson, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { FavouriteProduct, ViewedProduct } from '@/records/favourites'
import { push } from '@/runtime'

/** A product that is one of the user's favourites, or that the user has viewed before. */
export interface SavedProduct {
  /** ID of the favourite or of the browsing history entry, not of the product. */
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

export const openShopProduct = (id?: Numeric) => push('pages/merchant/commodity/commodity', { id })

/** Converts a viewed product, or a favourite that has the same fields. */
export const viewedToSavedProduct = ({ id, merchant_name, good }: ViewedProduct): SavedProduct => ({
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

interface MallProduct {
  cover?: string
  title?: string
  /** Price in cents. */
  price?: Numeric
  sale?: Numeric
  type?: Numeric
}

export function favouriteToSavedProduct(favourite: FavouriteProduct): SavedProduct {
  const isShopProduct = Number(favourite.type) === 1
  if (isShopProduct) return viewedToSavedProduct(favourite)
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

/** Formats the unit after a price: "元/斤" for a product that is sold by weight, or "元" if there is no other unit. */
export function formatPriceUnit(unit?: string) {
  const name = toText(unit)
  return name && name !== '元' ? `元/${name}` : '元'
}
