import { push } from '@/runtime'

/** A shop with a video of it, as the feed carries it. */
export interface ExploredShop {
  id?: number
  img?: string
  shop_name?: string
  describe?: string
  good?: { name?: string; price?: string | number }[] | null
}

/** What such a shop recommends. */
export interface Recommended {
  /** 1 a goods, 2 a coupon. */
  status?: number | string
  /** Id of the goods or of the coupon. */
  goods_id?: number
  good?: {
    img?: string
    name?: string
    price?: string | number
    discount?: string | number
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
  /** Goods in the merchant's storefront. */
  count?: number
  goods?: Recommended[] | null
}

/** A goods has a page of its own; a coupon is ordered at once. */
export function buy({ status, goods_id, good }: Recommended, merchantId?: number) {
  if (Number(status) === 1) return push('pages/merchant/commodity/commodity', { id: goods_id })
  return push('pages/merchant/place_order/place_order', {
    id: merchantId,
    totalMoney: good?.price,
    coupon_id: goods_id,
  })
}
