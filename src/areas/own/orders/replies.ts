/*
 * Types the replies and parameters of the calls about orders, reviews, viewed goods and parcels by
 * merging them into the shared `Replies` and `Asks` interfaces. The imports make this a module, so
 * `declare module` extends the existing one instead of declaring a new one.
 */
import type { Numeric } from '@/common/same'
import type { SeenGoods } from '@/records/kept'
import type { ShopRecord } from '@/records/merchant'
import type { OrderRecord } from '@/records/order'
import type { ReviewRecord } from '@/records/review'
import type { ExpressRecord } from './express'

/** What the user wrote himself, and about whom. */
interface OwnReview extends ReviewRecord {
  merchant?: (ShopRecord & { merchant_abbreviation_name?: string }) | null
}

/** The way of one parcel, the latest first. */
interface ParcelRoute {
  /**
   * The list and both fields of a step may be missing, so a reader has to guard each of them.
   */
  routes?: { acceptTime?: string; remark?: string }[] | null
}

declare module '@/api/replies' {
  interface Replies {
    'user.getOrderList': OrderRecord[] | null
    /** A list of just one. */
    'user.getOrderDetail': OrderRecord[] | null
    'user.GetUserOrderDiscussList': OwnReview[] | null
    'user.GoodHistoryList': SeenGoods[] | null
    'door.sfWuliu': { wuliu_arr?: ParcelRoute[] | null } | null
    'third_goods.handleGetExpress': ExpressRecord | null
  }

  // What a call is sent, keyed by API group and method like the replies above.
  interface Asks {
    'user.GoodCollectDel': { id: Numeric }
    'user.GoodHistoryDel': { id: Numeric }
    'user.AddOrderDiscuss': {
      merchant_message_id: Numeric
      order_id: Numeric
      type: Numeric
      discuss_content: string
      discuss_star: Numeric
    }
    'payment.getPayOpenid': { code: string }
  }
}
