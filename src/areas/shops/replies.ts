import type { Numeric } from '@/common/same'
import type { CouponRecord } from '@/records/coupon'
import type { ShopRecord } from '@/records/merchant'
import type { MerchantGoodsRecord, ShopCartRow } from '@/records/merchantGoods'
import type { ReviewRecord } from '@/records/review'

/** A shop that the user keeps in mind. */
interface KeptShop {
  id?: Numeric
  merchant_message_id?: Numeric
}
interface KeptGoods {
  id?: Numeric
  good_id?: Numeric
  /** 2: a goods of the mall, whose numbers are others. */
  type?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.getMerchantOne': InMsg<ShopRecord | null>
    'merchant.getGoodFind': MerchantGoodsRecord | null
    'coupon.MerchantList': { list?: CouponRecord[] | null } | null
    'user.goodsList': MerchantGoodsRecord[] | null
    'user.GetOrderDiscussList': ReviewRecord[] | null
    /** Of a merchant, or under 0 of the mall. */
    'user.getShopCartList': ShopCartRow[] | null
    /** The row as it is now. */
    'user.AddShopCar': { id?: Numeric; good_num?: Numeric } | null
    'user.ShopCollectList': KeptShop[] | null
    'user.GoodCollectList': KeptGoods[] | null
    /** The id of the new record. */
    'user.ShopCollectAdd': Numeric | null
    'user.GoodCollectAdd': Numeric | null
  }
}
