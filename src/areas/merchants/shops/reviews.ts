import type { Numeric } from '@/common/numeric'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'

/** How many have come so far; nothing before the first answer. */
export const countOf = ({ rows, ended, errorMessage }: ReturnType<typeof useShopReviews>) =>
  rows.length || (ended && !errorMessage) ? `(${rows.length})` : ''

/** What customers say of a shop, five at a time. */
export const useShopReviews = (shop: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList({ merchant_message_id: shop, page }), {
    pageSize: 5,
    loadMoreButton: true,
    errorMessage: '',
  })
