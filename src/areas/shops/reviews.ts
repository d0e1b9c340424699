import { api } from '@/api'
import { usePagedList } from '@/components/list/pagedList'
import type { ReviewRecord } from '@/records/review'
import type { Numeric } from './records'

/** What customers say of a shop, five at a time. */
export const useShopReviews = (shop: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList<ReviewRecord[]>({ merchant_message_id: shop, page }), {
    size: 5,
    byHand: true,
  })
