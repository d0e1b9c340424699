import type { OrderedProductParams } from '@/areas/merchants/orders/replies'
import type { Numeric } from '@/common/numeric'
import type { ViewedProduct } from '@/records/favourites'
import type { ShopRecord } from '@/records/merchant'
import type { OrderRecord } from '@/records/order'
import type { OrderKind } from '@/records/orderKind'
import type { ReviewRecord } from '@/records/review'
import type { ExpressRecord } from './useParcelTracking'

/** Review that the user has written, with the reviewed shop. */
interface OwnReview extends ReviewRecord {
  merchant?: (ShopRecord & { merchant_abbreviation_name?: string }) | null
}

/** Tracking history of a parcel, most recent entry first. */
interface ParcelRoute {
  routes?: { acceptTime?: string; remark?: string }[] | null
}

/** An order that the user has placed but not paid for: its number, or its id and contents. */
type UnpaidOrderParams =
  | { out_trade_no: string; pay_mode: string }
  | {
      order_id: Numeric
      shop_id: Numeric
      order_type: OrderKind
      /** Only for coupons. */
      coupon_id?: Numeric
      /** Only for products. */
      goods_message?: OrderedProductParams[]
      address_id?: Numeric
    }

declare module '@/api/replies' {
  interface Replies {
    'user.getOrderList': OrderRecord[] | null
    /** An array that contains only the requested order. */
    'user.getOrderDetail': OrderRecord[] | null
    'user.GetUserOrderDiscussList': OwnReview[] | null
    'user.GoodHistoryList': ViewedProduct[] | null
    'door.sfWuliu': { wuliu_arr?: ParcelRoute[] | null } | null
    'third_goods.handleGetExpress': ExpressRecord | null
  }

  interface RequestParams {
    'user.getOrderDetail': { id: Numeric }
    'user.GetUserOrderDiscussList': { page: Numeric; user_id: Numeric }
    'user.GoodHistoryList': { user_id: Numeric; page: Numeric }
    'door.sfWuliu': { detail_id: Numeric }
    'third_goods.handleGetExpress': { sku: unknown; orderSn: string }
    'user.GoodHistoryAdd': { user_id: Numeric; good_id: Numeric }
    'user.GoodHistoryNum': { user_id: Numeric }
    'user.OrderDiscussNum': { user_id: Numeric }
    'user.GoodCollectDel': { id: Numeric }
    'user.GoodHistoryDel': { id: Numeric }
    'user.AddOrderDiscuss': {
      merchant_message_id: Numeric
      order_id: Numeric
      type: Numeric
      discuss_content: string
      discuss_star: Numeric
    }
    'payment.doPay': PaymentMethodParams &
      (UnpaidOrderParams | PaymentParams['shopOrder' | 'schoolFee' | 'schoolCardTopUp'])
    'user.getOrderList':
      | { page: Numeric; status: Numeric }
      /** Takeaway orders and errands, of the customer or of a shop. */
      | { page: Numeric; order_type: Numeric; takefood_status: Numeric; merchant_message_id?: Numeric }
  }
}
