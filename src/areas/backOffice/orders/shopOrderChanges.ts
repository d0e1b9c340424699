import { createRecentChanges } from '@/api/staleData'
import type { Order } from '@/records/order'

/**
 * The merchant's latest changes to orders. Without them, a stale reply would make an order that the merchant has just
 * shipped or refunded offer the same buttons again.
 */
export const shopOrderChanges = createRecentChanges<Order>()
