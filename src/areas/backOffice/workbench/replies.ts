import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'
import type { DayTotal } from './week'

declare module '@/api/replies' {
  interface Replies {
    /** In yuan. */
    'merchant.MerMoneyNum': Numeric
    'merchant.MerAccessNum': Numeric
    'merchant.MerOrderNum': Numeric
    /** The days of this week so far, from Monday. */
    'merchant.MerStatistics': DayTotal[] | null
    'merchant.OrderList': OrderRecord[] | null
  }

  interface RequestParams {
    'merchant.MerStatistics': { merchant_message_id: Numeric }
    'merchant.OrderList': { time: string; merchant_message_id: Numeric; page: Numeric }
    'merchant.MerchantAccessAdd': { user_id: Numeric; merchant_message_id: Numeric }
  }
}
