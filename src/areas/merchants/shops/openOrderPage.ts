import type { ShopRecord } from '@/records/merchant'
import { push, type QueryValues } from '@/runtime'

/**
 * Opens the order page for a shop's products. Shops that offer takeaways use a separate order page. Only orders from
 * that page reach the riders and the shop's takeaway list.
 */
export function openOrderPage({ takefood_status }: ShopRecord, query: QueryValues) {
  const acceptsTakeawayOrders = Number(takefood_status) === 2
  if (acceptsTakeawayOrders) return push('pages/wmall/shopper/place_order/place_order', query)
  return push('pages/merchant/place_order/place_order', query)
}
