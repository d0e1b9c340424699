import type { Reply } from '@/api/request'
import { usePagedList, type WithoutEmptyItems } from '@/components/list/usePagedList'
import { usePageQuery } from '@/runtime'
import { requireLoginOnShow } from '@/actions/pageAccess'

/**
 * Loads a list that belongs to a merchant's shop. The shop's ID comes from the page's URL. If the server refuses the
 * request, the list is empty:
 *
 *     const list = useShopList(api.merchant.couponOrder, (data) => data)
 */
export function useShopList<Data, Row extends object>(
  loadPage: (params: { merchant_message_id: string | undefined; page: number }) => Promise<Reply<Data>>,
  getRows: (data: WithoutEmptyItems<Data>) => readonly Row[] | null | undefined,
) {
  requireLoginOnShow()
  const { id: merchant_message_id } = usePageQuery()
  return usePagedList((page) => loadPage({ page, merchant_message_id }), {
    pageSize: 15,
    getRows,
    errorMessage: false,
    reloadOnShow: true,
  })
}
