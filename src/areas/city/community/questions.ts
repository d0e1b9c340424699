import { api } from '@/api'
import { usePagedList } from '@/components/list/usePagedList'
import { useCommunity } from './community'

/** What the residents of the community have asked its manager. */
export function useQuestions() {
  const community = useCommunity()
  return usePagedList(() => api.owner.getDisworry({ small_area_id: community() }), {
    singlePage: true,
    errorMessage: '',
    reloadOnShow: true,
  })
}
