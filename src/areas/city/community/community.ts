import { ref } from 'vue'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { onShow, push, usePageQuery } from '@/runtime'

/** The operator's own community. Pages show its posts until the user chooses a community. */
export const defaultCommunityId = 4

/** Tabs of the community board. The board's URL contains the tab number in `flag`. */
export const communityBoardTabs = { activities: 6, ownerVerification: 4 } as const

/** Opens a community's board. The board makes this community the user's current one. */
export const openCommunityBoard = (communityId: Numeric | undefined, tab?: number) =>
  push('pages/userModule/community/communityFun', { shop_id: communityId, flag: tab })

/** Opens the list of communities. After choosing a community, the user returns to the current page. */
export const openCommunityPicker = () => push('pages/userModule/community/communityList', { choose: 1 })

/**
 * Returns a function that returns the community ID from the page URL, or the user's current community if the URL has
 * none. Call it again for each request, because the user may choose another community while the page is open:
 *
 *     const getCommunityId = useCommunityIdGetter()
 *     useAsyncData(() => api.owner.getListDetail({ small_area_id: getCommunityId() }))
 */
export function useCommunityIdGetter(queryKey = 'shop_id') {
  const idInPageUrl = usePageQuery()[queryKey]
  // Despite its name, `shop_id` contains the ID of the user's current community.
  const readCurrentId = () => storage.get('shop_id') ?? ''
  const currentId = ref(readCurrentId())
  onShow(() => (currentId.value = readCurrentId()))
  return () => idInPageUrl || currentId.value
}
