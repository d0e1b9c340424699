import { push } from '@/runtime'
import { RecommendedItemKind } from './recommendedItemKind'

/** A local shop that the app features on the page 探店, with a picture or a short video. */
export interface FeaturedShop {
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
  /** The item's `RecommendedItemKind`: product or coupon. */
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

export interface FeaturedShopDetail {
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

/** Opens the page of a recommended product. For a coupon, opens the order form instead. */
export function openProductPageOrCouponOrderForm({ status, goods_id, good }: RecommendedItem, merchantId?: number) {
  const isProduct = Number(status) === RecommendedItemKind.product
  if (isProduct) return push('pages/merchant/commodity/commodity', { id: goods_id })
  return push('pages/merchant/place_order/place_order', {
    id: merchantId,
    totalMoney: good?.price,
    coupon_id: goods_id,
  })
}
