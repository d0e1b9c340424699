import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import { useCommunityId } from './community'

/** Loads the residents' questions to the manager of their community. */
export function useCommunityQuestions() {
  const getCommunityId = useCommunityId()
  return usePagedList(() => api.owner.getDisworry({ small_area_id: getCommunityId() }), {
    singlePage: true,
    errorMessage: false,
    reloadOnShow: true,
  })
}
