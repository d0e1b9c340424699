import type { Numeric } from '@/common/numeric'
import type { CouponRecord } from '@/records/coupon'
import type { FavouriteProduct, FavouriteShop } from '@/records/favourites'
import type { ShopRecord } from '@/records/merchant'
import type { MerchantProduct, ShopCartRow } from '@/records/merchantProduct'
import type { ReviewRecord } from '@/records/review'

declare module '@/api/replies' {
  interface Replies {
    'merchant.getMerchantOne': MsgPayload<ShopRecord | null>
    'merchant.getGoodFind': MerchantProduct | null
    'coupon.MerchantList': { list?: CouponRecord[] | null } | null
    'user.goodsList': MerchantProduct[] | null
    'user.GetOrderDiscussList': ReviewRecord[] | null
    /** The user's cart in one shop, or in the platform's mall if the shop id is 0. */
    'user.getShopCartList': ShopCartRow[] | null
    /** Id and quantity of the cart row after the change. */
    'user.AddShopCar': { id?: Numeric; good_num?: Numeric } | null
    'user.ShopCollectList': FavouriteShop[] | null
    'user.GoodCollectList': FavouriteProduct[] | null
    /** Id of the new favourite. */
    'user.ShopCollectAdd': Numeric | null
    'user.GoodCollectAdd': Numeric | null
  }

  interface RequestParams {
    'merchant.getMerchantOne': { merchant_id: Numeric }
    'merchant.getGoodFind': { id: Numeric }
    'coupon.MerchantList': { merchant_id: Numeric }
    'user.GetOrderDiscussList': { merchant_message_id: Numeric; page: Numeric }
    'user.getShopCartList': { merchant_message_id: Numeric }
    /**
     * Adds `good_num` units of a product to the cart, or sets the product's quantity to `change_shop_num`. If the
     * product is already in the cart, `id` is the id of its cart row.
     */
    'user.AddShopCar': {
      id?: Numeric
      merchant_message_id: Numeric
      good_id: Numeric
      good_num: Numeric
      norm_id: Numeric
      change_shop_num?: Numeric
    }
    'user.ShopCollectList': { user_id: Numeric }
    'user.GoodCollectList': { user_id: Numeric }
    'user.ShopCollectAdd': { user_id: Numeric; merchant_message_id: Numeric }
    /** For a product of the platform's mall, `type` is 2 and `data` contains the product as JSON text. */
    'user.GoodCollectAdd': { user_id: Numeric; good_id: Numeric; type?: Numeric; data?: string }
    'merchant.MerchantCollectNum': { user_id: Numeric }
    /** Removes one unit from a cart row, or the whole row if `del` is 1. */
    'user.DelShopCar': { id: Numeric; del?: Numeric }
    'user.ShopCollectDel': { id: Numeric }
    /** Returns all products of a merchant, or one page of the products in a category of the platform. */
    'user.goodsList':
      | { merchant_id: Numeric; classify_id?: Numeric }
      | {
          classify_one: Numeric
          classify_two: Numeric
          page: Numeric
          goods_name: string
          merchant_id: Numeric
          classify_id: Numeric
        }
  }
}
