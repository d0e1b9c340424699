import { shallowRef } from 'vue'
import { acceptAnySuccessCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AdRecord } from '@/records/adsAndNews'
import { useLoadOnce } from './useLoadOnce'

/**
 * Loads the ads of a slot, sorted by the operator. Besides banners, these can be menu entries, chips or notices. Call
 * `load` to load them again, for example whenever the user returns to the page: `onReturn(load)`. `state` tells whether
 * the server has replied.
 *
 *     const { ads } = useAds(22)
 *     <AdCarousel :ads="ads" />   <AdPicture :ad="ads[2]" />   <p>{{ ads[0]?.description }}</p>
 */
export function useAds(type: number) {
  const ads = shallowRef<AdRecord[]>([])
  async function load() {
    const reply = await acceptAnySuccessCode(api.user.AdList({ type }))
    if (reply.code === 1) ads.value = arrayOrEmpty(reply.data)
    return reply
  }
  return { ads, load, state: useLoadOnce(load) }
}
