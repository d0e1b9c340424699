import type { Numeric } from '@/common/same'
import { api } from '@/api'
import { usePagedList } from '@/components/list/pagedList'
import type { ReviewRecord } from '@/records/review'

/** What customers say of a shop, five at a time. */
export const useShopReviews = (shop: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList<ReviewRecord[]>({ merchant_message_id: shop, page }), {
    size: 5,
    byHand: true,
    refused: '',
  })
