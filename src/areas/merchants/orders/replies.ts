import type { Numeric } from '@/common/same'

/** What is still to be paid for a freight order. */
interface FeeOrder {
  merInfo?: { merchant_name?: string } | null
  /** Above 1 it is paid. */
  status?: Numeric
  order_price?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'user.createOrderT': { order_id?: number } | null
    'payment.getOrderInfoFromId': FeeOrder | null
  }

  interface Asks {
    'user.createOrderT': { coupon_code: string; address_id: Numeric; order_message: string; merchant_id: Numeric }
    'payment.getOrderInfoFromId': { orderId: Numeric }
  }
}
