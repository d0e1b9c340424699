import type { Numeric } from '@/common/numeric'

declare module '@/api/replies' {
  interface Replies {
    'user.createOrderT': { order_id?: number } | null
  }

  interface RequestParams {
    'user.createOrderT': { coupon_code: string; address_id: Numeric; order_message: string; merchant_id: Numeric }
  }
}
