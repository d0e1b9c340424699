import type { Numeric } from '@/common/numeric'
import type { OrderRecord } from '@/records/order'

declare module '@/api/replies' {
  interface Replies {
    'user.getMerchantOrderList': OrderRecord[] | null
    /**
     * Changes the status of an order. Shops use this method to ship an order or to refuse a return. Customers use it to
     * cancel an order, confirm its receipt or request a return.
     */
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
