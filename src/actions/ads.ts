import { shallowRef } from 'vue'
import { api } from '@/api'
import type { AdRecord } from '@/records/public'
import { useOnce } from './once'

/**
 * What the operator publishes in a slot, in his order: banners, menus, chips, notices. `load` asks again.
 *
 *     const { ads } = useAds(22)
 *     <AdCarousel :ads="ads" />   <AdPicture :ad="ads[2]" />   <p>{{ ads[0]?.description }}</p>
 */
export function useAds(type: number) {
  const ads = shallowRef<AdRecord[]>([])
  async function load() {
    const reply = await api.user.AdList({ type })
    if (reply.code === 1) ads.value = Array.isArray(reply.data) ? reply.data.filter(Boolean) : []
    return reply
  }
  useOnce(load)
  return { ads, load }
}
