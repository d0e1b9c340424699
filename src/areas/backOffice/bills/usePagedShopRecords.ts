import { requireLoginOnShow } from '@/actions/pageAccess'
import type { Reply } from '@/api/request'
import { usePagedList, type PageRequest, type WithoutEmptyItems } from '@/components/list/usePagedList'
import { usePageQuery } from '@/runtime'

/**
 * Loads a list of a shop's bills or coupons page by page. If the server returns an error, the list stays empty. The
 * shop's ID comes from the page's URL:
 *
 *     const list = usePagedShopRecords((params) => api.merchant.couponOrder(params), (data) => data)
 */
export function usePagedShopRecords<Data, Row extends object>(
  loadPage: (
    params: { merchant_message_id: string | undefined; page: number },
    request: PageRequest,
  ) => Promise<Reply<Data>>,
  getRows: (data: WithoutEmptyItems<Data>) => readonly Row[] | null | undefined,
) {
  requireLoginOnShow()
  const { id: merchant_message_id } = usePageQuery()
  return usePagedList((page, request) => loadPage({ page, merchant_message_id }, request), {
    pageSize: 15,
    getRows,
    errorMessage: false,
    reloadOnShow: true,
  })
}
