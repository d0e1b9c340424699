import { parseJson, toText } from '@/common/coerce'
import { toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { FavouriteProduct, ViewedProduct } from '@/records/favourites'
import { push } from '@/runtime'

/** A goods that somebody kept or looked at, wherever it is sold. */
export interface GoodsCardRow {
  /** Of the record, not of the goods. */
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

export const openShopGoods = (id?: Numeric) => push('pages/merchant/commodity/commodity', { id })

export const shopGoodsCard = ({ id, merchant_name, good }: ViewedProduct): GoodsCardRow => ({
  id,
  shop: merchant_name,
  picture: good?.good_img,
  name: good?.good_name,
  text: good?.good_introduce,
  price: good?.good_price,
  unit: good?.good_price_unit,
  sold: good?.good_sales_num,
  open: () => openShopGoods(good?.id),
})

interface MallGoods {
  cover?: string
  title?: string
  /** Cents. */
  price?: Numeric
  sale?: Numeric
  type?: Numeric
}

export function keptGoodsCard(kept: FavouriteProduct): GoodsCardRow {
  if (Number(kept.type) === 1) return shopGoodsCard(kept)
  const { cover, title, price, sale, type } = parseJson<MallGoods>(kept.data) ?? {}
  return {
    id: kept.id,
    shop: 'Lumaro商城',
    picture: cover,
    name: title,
    price: toYuan(Number(price) || 0),
    sold: sale,
    open: () => push('pages/third_goods/goods/goods', { id: kept.good_id, type }),
  }
}

/** Stands behind a price: 元/斤, or 元 where that is the unit itself. */
export function perUnit(unit?: string) {
  const name = toText(unit)
  return name && name !== '元' ? `元/${name}` : '元'
}
