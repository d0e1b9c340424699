import { storage } from '@/common/storage'
import type { Numeric } from '@/common/same'
import { push, useQuery } from '@/runtime'

/** Opens the board of a community, which is the one looked at from then on. */
export const enterCommunity = (id: Numeric | undefined, flag?: number) =>
  push('pages/userModule/community/communityFun', { shop_id: id, flag })

export const chooseCommunity = () => push('pages/userModule/community/communityList')

/**
 * Whose page this is: the community in its address, else the one that was looked at last. Asked for anew with each
 * request, since it may be chosen meanwhile:
 *
 *     const community = useCommunity()
 *     useLoaded(() => api.owner.getListDetail({ small_area_id: community() }))
 */
export function useCommunity(key = 'shop_id') {
  const given = useQuery()[key]
  return () => given || (storage.get('shop_id') ?? '')
}
