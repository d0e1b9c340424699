import type { Reply } from '@/api/request'
import { usePagedList, type WithoutGaps } from '@/components/list/usePagedList'
import { usePageQuery } from '@/runtime'
import { requireLoginOnShow } from '@/actions/pageAccess'

/**
 * Something of a merchant, whose id the page was opened with. Where the server refuses, there is nothing:
 *
 *     const list = useShopList(api.merchant.couponOrder, (data) => data)
 */
export function useShopList<Data, Row extends object>(
  ask: (fields: { merchant_message_id: string | undefined; page: number }) => Promise<Reply<Data>>,
  rows: (data: WithoutGaps<Data>) => readonly Row[] | null | undefined,
) {
  requireLoginOnShow()
  const { id: merchant_message_id } = usePageQuery()
  return usePagedList((page) => ask({ page, merchant_message_id }), {
    pageSize: 15,
    getRows: rows,
    errorMessage: '',
    reloadOnShow: true,
  })
}
