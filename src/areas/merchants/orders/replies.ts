import type { Numeric } from '@/common/same'

declare module '@/api/replies' {
  interface Replies {
    'user.createOrderT': { order_id?: number } | null
  }

  interface Asks {
    'user.createOrderT': { coupon_code: string; address_id: Numeric; order_message: string; merchant_id: Numeric }
  }
}
