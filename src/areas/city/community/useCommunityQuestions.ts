import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import { useCommunityIdGetter } from './community'

/** Loads the questions that residents have asked the community manager. */
export function useCommunityQuestions() {
  const getCommunityId = useCommunityIdGetter()
  return usePagedList(() => api.owner.getDisworry({ small_area_id: getCommunityId() }), {
    singlePage: true,
    errorMessage: false,
    reloadOnShow: true,
  })
}
