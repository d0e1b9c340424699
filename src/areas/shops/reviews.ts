import { api } from '@/api'
import { usePagedList } from '@/components/list/pagedList'
import type { Numeric, ShopReviewRow } from './records'

/** What customers say of a shop, five at a time. */
export const useShopReviews = (shop: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList<ShopReviewRow[]>({ merchant_message_id: shop, page }), {
    size: 5,
    byHand: true,
  })
