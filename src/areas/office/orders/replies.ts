import type { OrderRecord } from '@/records/order'

declare module '@/api/replies' {
  interface Replies {
    'user.getMerchantOrderList': OrderRecord[] | null
    /** Shipped (3), shipped and done (5), return refused (9); a buyer cancels, receives and returns by it. */
    'merchant.OrderEditor': null
    'coupon.CZ_refund': null
  }
}
