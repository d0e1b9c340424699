/*
 * Loads the first page of products for a tag through `useLoadOnce` and hands back the shortened
 * list with the load state.
 */
import { shallowRef } from 'vue'
import { useLoadOnce } from '@/actions/useLoadOnce'
import { api, getErrorMessage } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { settings } from '@/common/settings'
import type { ListedProduct } from '@/records/listedProduct'

/** The first goods that the platform's own shop has under a tag: `const { goods } = usePlatformGoods('会员', 3)`. */
export function usePlatformGoods(tag: string, most: number, refused?: (words: string) => void) {
  const goods = shallowRef<ListedProduct[]>([])
  const state = useLoadOnce(async () => {
    const reply = await api.user.goodsListb({ page: 1, merchant_message_id: settings.platformShopId, tag })
    // `goods` is a shallow ref, so only assigning a new array updates the view. A refused reply
    // leaves the array as it was.
    if (reply.code === 1) goods.value = arrayOrEmpty(reply.data).slice(0, most)
    else refused?.(getErrorMessage(reply))
    return reply
  })
  return { goods, state }
}
