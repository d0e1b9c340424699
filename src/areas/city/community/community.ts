import { ref } from 'vue'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { onShow, push, usePageQuery } from '@/runtime'

/** The operator's own community. Pages show its posts until the user has chosen a community. */
export const defaultCommunityId = 4

/** Values of `flag` that open a certain tab of the community board. */
export const communityBoardTabs = { activities: 6, ownerCertification: 4 } as const

/** Opens the board of a community, which also becomes the user's current community. */
export const openCommunityBoard = (communityId: Numeric | undefined, tab?: number) =>
  push('pages/userModule/community/communityFun', { shop_id: communityId, flag: tab })

/** Opens the list of communities. The user returns to the current page after choosing one. */
export const openCommunityPicker = () => push('pages/userModule/community/communityList', { choose: 1 })

/**
 * Returns a function for the ID of the page's community. That is the community in the page URL, or else the user's
 * current one. Call the function for each request, because the user may choose a community while the page is open:
 *
 *     const getCommunityId = useCommunityId()
 *     useAsyncData(() => api.owner.getListDetail({ small_area_id: getCommunityId() }))
 */
export function useCommunityId(queryKey = 'shop_id') {
  const idInPageUrl = usePageQuery()[queryKey]
  const readCurrentId = () => storage.get('shop_id') ?? ''
  const currentId = ref(readCurrentId())
  onShow(() => (currentId.value = readCurrentId()))
  return () => idInPageUrl || currentId.value
}
