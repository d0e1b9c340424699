import { createRecentChanges } from '@/api/staleData'
import type { Order } from '@/records/order'

/**
 * The merchant's latest changes to orders. Without them, an order that the merchant has just shipped or refunded could
 * offer the same buttons again.
 */
export const shopOrderChanges = createRecentChanges<Order>()
