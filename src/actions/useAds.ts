import { shallowRef } from 'vue'
import { ignoreCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AdRecord } from '@/records/adsAndNews'
import { useLoadOnce } from './useLoadOnce'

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
    const reply = await ignoreCode(api.user.AdList({ type }))
    if (reply.code === 1) ads.value = arrayOrEmpty(reply.data)
    return reply
  }
  return { ads, load, state: useLoadOnce(load) }
}
