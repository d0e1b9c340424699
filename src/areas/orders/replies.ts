import type { OrderRecord } from '@/records/order'

declare module '@/api/replies' {
  interface Replies {
    'user.getOrderList': OrderRecord[] | null
    /** A list of just one. */
    'user.getOrderDetail': OrderRecord[] | null
  }
}
