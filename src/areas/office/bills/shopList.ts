import type { Reply } from '@/api/request'
import { usePagedList, type Given } from '@/components/list/pagedList'
import { useQuery } from '@/runtime'
import { onShowSignedIn } from '@/actions/onlyFor'

/**
 * Something of a merchant, whose id the page was opened with. Where the server refuses, there is nothing:
 *
 *     const list = useShopList(api.merchant.couponOrder, (data) => data)
 */
export function useShopList<Data, Row extends object>(
  ask: (fields: { merchant_message_id: string | undefined; page: number }) => Promise<Reply<Data>>,
  rows: (data: Given<Data>) => readonly Row[] | null | undefined,
) {
  onShowSignedIn()
  const { id: merchant_message_id } = useQuery()
  return usePagedList((page) => ask({ page, merchant_message_id }), { size: 15, rows, refused: '', show: true })
}
