import type { Numeric } from '@/common/same'
import { api } from '@/api'
import { usePagedList } from '@/components/list/pagedList'

/** How many have come so far; nothing before the first answer. */
export const countOf = ({ rows, ended, refusal }: ReturnType<typeof useShopReviews>) =>
  rows.length || (ended && !refusal) ? `(${rows.length})` : ''

/** What customers say of a shop, five at a time. */
export const useShopReviews = (shop: Numeric) =>
  usePagedList((page) => api.user.GetOrderDiscussList({ merchant_message_id: shop, page }), {
    size: 5,
    byHand: true,
    refused: '',
  })
