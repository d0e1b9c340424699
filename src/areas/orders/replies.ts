/*
 * Adds the replies for orders and express tracking to the shared `Replies` through declaration
 * merging.
 */
import type { OrderRecord } from '@/records/order'
import type { ExpressRecord } from './express'

declare module '@/api/replies' {
  interface Replies {
    'user.getOrderList': OrderRecord[] | null
    /** A list of just one. */
    'user.getOrderDetail': OrderRecord[] | null
    'third_goods.handleGetExpress': ExpressRecord | null
  }
}
