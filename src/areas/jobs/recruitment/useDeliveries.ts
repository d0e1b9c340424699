import { submit } from '@/actions/submit'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import { onRefetch, push } from '@/runtime'
import { decisions, deliveryLists, type CompanyDelivery, type Decision, type DeliveryListName } from './deliveries'

/**
 * One of a company's lists of résumés, with what can be done about its rows:
 *
 *     const news = useDeliveries('news')
 *     <PagedList v-slot="{ row }" :list="news.list">
 *       <SwipeRow :actions="news.actions(row)" @click="news.open(row)">…</SwipeRow>
 *     </PagedList>
 */
export function useDeliveries(
  name: DeliveryListName,
  options: { reloadOnShow?: boolean; isActive?: () => boolean } = {},
) {
  const { status, offers, isAppropriate } = deliveryLists[name]
  const list = usePagedList((page) => api.Recruit.getAllResumeByCompanyIdStatus({ number: 10, page, status }), {
    pageSize: 10,
    ...options,
  })
  // A colleague may have decided in the meantime.
  if (!options.reloadOnShow) onRefetch(list.reload)

  async function decide(row: CompanyDelivery, to: Decision) {
    const call = () => api.Recruit.refuseResume({ relationship_id: row.id, status: to })
    if (await submit({ call, successMessage: decisions[to].done })) list.remove(row)
  }
  const actions = (row: CompanyDelivery) =>
    offers.map((to) => ({ text: decisions[to].text, color: decisions[to].colour, onClick: () => decide(row, to) }))
  const open = ({ id }: CompanyDelivery) =>
    push('pages/recruitment/enterprise/resume', {
      relationship_id: id ?? '',
      ...(isAppropriate && { isAppropriate }),
    })
  return { list, actions, open }
}
export type Deliveries = ReturnType<typeof useDeliveries>
