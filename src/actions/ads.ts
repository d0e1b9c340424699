import { shallowRef } from 'vue'
import { anyCode, api } from '@/api'
import { listOf } from '@/common/given'
import type { AdRecord } from '@/records/public'
import { useOnce } from './once'

/**
 * What the operator publishes in a slot, in his order: banners, menus, chips, notices. `load` asks again, for pages
 * that do so whenever one comes back: `onReturn(load)`. `state` tells whether the answer is there.
 *
 *     const { ads } = useAds(22)
 *     <AdCarousel :ads="ads" />   <AdPicture :ad="ads[2]" />   <p>{{ ads[0]?.description }}</p>
 */
export function useAds(type: number) {
  const ads = shallowRef<AdRecord[]>([])
  async function load() {
    const reply = await anyCode(api.user.AdList({ type }))
    if (reply.code === 1) ads.value = listOf(reply.data)
    return reply
  }
  return { ads, load, state: useOnce(load) }
}
