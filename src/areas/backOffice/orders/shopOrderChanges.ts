import { createRecentChanges } from '@/api/staleData'
import type { Order } from '@/records/order'

/**
 * The merchant's latest changes to orders. Without them, an order that the merchant has just shipped or refunded could
 * show the same buttons again after a stale reply.
 */
export const shopOrderChanges = createRecentChanges<Order>()
