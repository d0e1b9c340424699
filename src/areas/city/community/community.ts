import { ref } from 'vue'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { onShow, push, usePage, usePageQuery } from '@/runtime'
import { getTopPage } from '@/runtime/stack'

/** The operator's own community. Pages show its posts until the user chooses a community. */
export const defaultCommunityId = 4

/** Tabs of the community board. The board's URL contains the tab number in `flag`. */
export const communityBoardTabs = { activities: 6, ownerVerification: 4 } as const

/** Opens a community's board. The board makes this community the user's current one. */
export const openCommunityBoard = (communityId: Numeric | undefined, tab?: number) =>
  push('pages/userModule/community/communityFun', { shop_id: communityId, flag: tab })

/** ID of the page on which the user has opened the list of communities to choose one. */
let choosingPageId: string | undefined

/** Opens the list of communities. After choosing a community, the user returns to the current page. */
export function openCommunityPicker() {
  choosingPageId = getTopPage()?.id
  return push('pages/userModule/community/communityList', { choose: 1 })
}

/**
 * Returns a function that returns the community ID from the page URL, or the user's current community if the URL has
 * none. Call it again for each request, because the user may choose a community while the page is open:
 *
 *     const getCommunityId = useCommunityIdGetter()
 *     useAsyncData(() => api.owner.getListDetail({ small_area_id: getCommunityId() }))
 */
export function useCommunityIdGetter(queryKey = 'shop_id') {
  const idInPageUrl = usePageQuery()[queryKey]
  // Despite its name, `shop_id` contains the ID of the user's current community.
  const readCurrentId = () => storage.get('shop_id') ?? ''
  const currentId = ref(readCurrentId())
  const { id: pageId } = usePage()
  onShow(() => {
    // If the user has only looked at another community meanwhile, for example in a second browser tab, keep the page's
    // community. Otherwise, a message on this page would go to the wrong manager.
    const canChange = !currentId.value || choosingPageId === pageId
    if (canChange) {
      currentId.value = readCurrentId()
    } else if (!idInPageUrl) {
      // The tabs and pages that the user opens from this page read the ID from the storage.
      storage.set('shop_id', currentId.value)
    }
    // Other components on the page also check `choosingPageId`, so reset it afterwards.
    queueMicrotask(() => (choosingPageId = undefined))
  })
  return () => idInPageUrl || currentId.value
}
