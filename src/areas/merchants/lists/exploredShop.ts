import { push } from '@/runtime'

/** A local shop that presents itself with a short video. */
export interface ExploredShop {
  id?: number
  /** Cover picture of the video. */
  img?: string
  shop_name?: string
  describe?: string
  /** Products that the shop recommends. */
  good?: { name?: string; price?: string | number }[] | null
}

/** A product or coupon that a shop recommends. */
export interface RecommendedItem {
  /** 1: a product, 2: a coupon. */
  status?: number | string
  /** ID of the product or coupon. */
  goods_id?: number
  good?: {
    img?: string
    name?: string
    price?: string | number
    /** Discount in yuan. */
    discount?: string | number
    /** Number of items in stock. */
    num?: string | number
  } | null
}

export interface ExploredShopDetail {
  shopGoodsDetail?: {
    video?: string
    img?: string
    shop_name?: string
    merchant_id?: number
    shop?: { longitude?: string | number; latitude?: string | number } | null
  } | null
  /** Number of products that the shop sells. */
  count?: number
  goods?: RecommendedItem[] | null
}

/** Opens the product page, or the order form if the item is a coupon. */
export function openRecommendedItem({ status, goods_id, good }: RecommendedItem, merchantId?: number) {
  const isProduct = Number(status) === 1
  if (isProduct) return push('pages/merchant/commodity/commodity', { id: goods_id })
  return push('pages/merchant/place_order/place_order', {
    id: merchantId,
    totalMoney: good?.price,
    coupon_id: goods_id,
  })
}
