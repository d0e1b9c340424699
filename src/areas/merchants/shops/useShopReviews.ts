import { api } from '@/api'
import type { Numeric } from '@/common/numeric'
import { usePagedList } from '@/components/list/usePagedList'

/** Loads the customer reviews of a shop, five at a time. */
export const useShopReviews = (shopId: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList({ merchant_message_id: shopId, page }), {
    pageSize: 5,
    loadMoreButton: true,
    errorMessage: false,
  })

/** Returns the number of loaded reviews for a tab's title, such as "(5)". Returns '' until the reviews have loaded. */
export function formatReviewCount({ rows, ended, errorMessage }: ReturnType<typeof useShopReviews>) {
  const hasLoadedEmptyList = ended && !errorMessage
  const hasLoaded = rows.length > 0 || hasLoadedEmptyList
  return hasLoaded ? `(${rows.length})` : ''
}
