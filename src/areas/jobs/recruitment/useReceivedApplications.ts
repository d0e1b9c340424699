import { submit } from '@/actions/submit'
import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import { onRefetch, push } from '@/runtime'
import {
  companyDecisions,
  receivedApplicationLists,
  type CompanyDecision,
  type ReceivedApplication,
  type ReceivedApplicationListName,
} from './jobApplications'

/**
 * Loads a list of the job applications that a company has received, and provides the actions for its rows:
 *
 *     const notifications = useReceivedApplications('notifications')
 *     <PagedList v-slot="{ row }" :list="notifications.list">
 *       <SwipeRow :actions="notifications.getSwipeActions(row)" @click="notifications.openResume(row)">…</SwipeRow>
 *     </PagedList>
 */
export function useReceivedApplications(
  listName: ReceivedApplicationListName,
  options: { reloadOnShow?: boolean; isActive?: () => boolean } = {},
) {
  const { status, decisions, isAppropriate } = receivedApplicationLists[listName]
  const list = usePagedList((page) => api.Recruit.getAllResumeByCompanyIdStatus({ number: 10, page, status }), {
    pageSize: 10,
    ...options,
  })
  // Reload the list if the server rejects a decision, because a colleague may have decided first. With `reloadOnShow`,
  // the list already reloads in this case.
  if (!options.reloadOnShow) onRefetch(list.reload)

  async function submitDecision(application: ReceivedApplication, decision: CompanyDecision) {
    // Despite its name, `refuseResume` submits all kinds of decisions.
    const call = () => api.Recruit.refuseResume({ relationship_id: application.id, status: decision })
    const { successMessage } = companyDecisions[decision]
    if (await submit({ call, successMessage })) list.remove(application)
  }

  const getSwipeActions = (application: ReceivedApplication) =>
    decisions.map((decision) => {
      const { text, color } = companyDecisions[decision]
      return { text, color, onClick: () => submitDecision(application, decision) }
    })

  const openResume = ({ id }: ReceivedApplication) =>
    push('pages/recruitment/enterprise/resume', { relationship_id: id ?? '', isAppropriate })

  return { list, hasSwipeActions: decisions.length > 0, getSwipeActions, openResume }
}
export type ReceivedApplications = ReturnType<typeof useReceivedApplications>
