import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'
import type { DailyIncome } from './getWeeklyIncomeBars'

declare module '@/api/replies' {
  interface Replies {
    /** The shop's income in yuan. */
    'merchant.MerMoneyNum': Numeric
    /** Number of visits to the shop. */
    'merchant.MerAccessNum': Numeric
    /** Number of completed orders. */
    'merchant.MerOrderNum': Numeric
    /** The shop's income on each day of this week, from Monday until today. */
    'merchant.MerStatistics': DailyIncome[] | null
    /** The shop's orders in one month. */
    'merchant.OrderList': OrderRecord[] | null
  }

  interface RequestParams {
    'merchant.MerStatistics': { merchant_message_id: Numeric }
    'merchant.OrderList': { time: string; merchant_message_id: Numeric; page: Numeric }
    'merchant.MerchantAccessAdd': { user_id: Numeric; merchant_message_id: Numeric }
    /** `type` is 1 for today and 2 for all time. */
    'merchant.MerMoneyNum': { merchant_message_id: Numeric; type: Numeric }
    'merchant.MerAccessNum': { merchant_message_id: Numeric; type: Numeric }
    'merchant.MerOrderNum': { merchant_message_id: Numeric }
  }
}
