import { ref } from 'vue'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { onShow, push, usePageQuery } from '@/runtime'

/** Opens the board of a community, which is the one looked at from then on. */
export const enterCommunity = (id: Numeric | undefined, flag?: number) =>
  push('pages/userModule/community/communityFun', { shop_id: id, flag })

/** Whoever chooses one there comes back to the page that wants it. */
export const chooseCommunity = () => push('pages/userModule/community/communityList', { choose: 1 })

/**
 * Whose page this is: the community in its address, else the one that was looked at last. Asked for anew with each
 * request, since it may be chosen meanwhile:
 *
 *     const community = useCommunity()
 *     useAsyncData(() => api.owner.getListDetail({ small_area_id: community() }))
 */
export function useCommunity(key = 'shop_id') {
  const given = usePageQuery()[key]
  const looked = () => storage.get('shop_id') ?? ''
  const last = ref(looked())
  onShow(() => (last.value = looked()))
  return () => given || last.value
}
