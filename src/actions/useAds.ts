import { shallowRef } from 'vue'
import { acceptAnySuccessCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { AdRecord } from '@/records/adsAndNews'
import { useLoadOnce } from './useLoadOnce'

/**
 * Loads the ads that the operator has placed in a slot. An ad can be a banner, a menu entry, a chip or a notice. Call
 * `load` to reload the ads, for example when the user returns to the page: `onReturn(load)`. `state` tells whether the
 * server has replied.
 *
 *     const { ads } = useAds(22)
 *     <AdCarousel :ads="ads" />   <AdPicture :ad="ads[2]" />   <p>{{ ads[0]?.description }}</p>
 */
export function useAds(slot: number) {
  const ads = shallowRef<AdRecord[]>([])
  async function load() {
    const reply = await acceptAnySuccessCode(api.user.AdList({ type: slot }))
    if (reply.code === 1) ads.value = arrayOrEmpty(reply.data)
    return reply
  }
  return { ads, load, state: useLoadOnce(load) }
}
