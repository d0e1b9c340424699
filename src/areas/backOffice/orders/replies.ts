import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'

declare module '@/api/replies' {
  interface Replies {
    'user.getMerchantOrderList': OrderRecord[] | null
    /** Shipped (3), shipped and done (5), return refused (9); a buyer cancels, receives and returns by it. */
    'merchant.OrderEditor': null
    'coupon.CZ_refund': null
  }

  interface RequestParams {
    'user.getMerchantOrderList': { merchant_message_id: Numeric; page: Numeric; status: Numeric; mobile: string }
    'merchant.OrderEditor': {
      id: Numeric
      status: Numeric
      logistics_data?: string
      refund_img?: string
      reason?: string
    }
    'coupon.CZ_refund': { out_trade_no: string; refund_marks: string }
  }
}
