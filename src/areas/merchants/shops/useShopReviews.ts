import type { Numeric } from '@/common/numeric'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'

/** Loads the customers' reviews of a shop. */
export const useShopReviews = (shopId: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList({ merchant_message_id: shopId, page }), {
    pageSize: 5,
    loadMoreButton: true,
    errorMessage: false,
  })

/** Returns the number of loaded reviews in brackets, for a tab's title. Returns '' until the first page has loaded. */
export function formatReviewCount({ rows, ended, errorMessage }: ReturnType<typeof useShopReviews>) {
  const hasNoReviews = ended && !errorMessage
  return rows.length > 0 || hasNoReviews ? `(${rows.length})` : ''
}
