import type { Numeric } from '@/common/numeric'
import type { CouponRecord } from '@/records/coupon'
import type { FavouriteProduct, FavouriteShop } from '@/records/favourites'
import type { ShopRecord } from '@/records/merchant'
import type { MerchantGoodsRecord, ShopCartRow } from '@/records/merchantGoods'
import type { ReviewRecord } from '@/records/review'

declare module '@/api/replies' {
  interface Replies {
    'merchant.getMerchantOne': MsgPayload<ShopRecord | null>
    'merchant.getGoodFind': MerchantGoodsRecord | null
    'coupon.MerchantList': { list?: CouponRecord[] | null } | null
    'user.goodsList': MerchantGoodsRecord[] | null
    'user.GetOrderDiscussList': ReviewRecord[] | null
    /** Of a merchant, or under 0 of the mall. */
    'user.getShopCartList': ShopCartRow[] | null
    /** The row as it is now. */
    'user.AddShopCar': { id?: Numeric; good_num?: Numeric } | null
    'user.ShopCollectList': FavouriteShop[] | null
    'user.GoodCollectList': FavouriteProduct[] | null
    /** The id of the new record. */
    'user.ShopCollectAdd': Numeric | null
    'user.GoodCollectAdd': Numeric | null
  }

  interface RequestParams {
    'merchant.getMerchantOne': { merchant_id: Numeric }
    'merchant.getGoodFind': { id: Numeric }
    'coupon.MerchantList': { merchant_id: Numeric }
    'user.GetOrderDiscussList': { merchant_message_id: Numeric; page: Numeric }
    'user.getShopCartList': { merchant_message_id: Numeric }
    /** `id` and `change_shop_num` are those of a row that is in the cart already. */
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
    /** Goods of the mall have `type` 2, and their `data` with them. */
    'user.GoodCollectAdd': { user_id: Numeric; good_id: Numeric; type?: Numeric; data?: string }
    'merchant.MerchantCollectNum': { user_id: Numeric }
    'user.DelShopCar': { id: Numeric; del?: Numeric }
    'user.ShopCollectDel': { id: Numeric }
  }
}
