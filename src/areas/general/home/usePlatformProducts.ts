import { shallowRef } from 'vue'
import { useLoadOnce } from '@/actions/useLoadOnce'
import { api, getErrorMessage } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { settings } from '@/common/settings'
import type { ListedProduct } from '@/records/listedProduct'

/**
 * Loads up to `maxCount` products with a certain tag from the platform's own shop. If the server refuses the request,
 * calls `onError` with the error message:
 *
 *     const { products } = usePlatformProducts('会员', 3, toast)
 */
export function usePlatformProducts(tag: string, maxCount: number, onError?: (message: string) => void) {
  const products = shallowRef<ListedProduct[]>([])
  const state = useLoadOnce(async () => {
    const reply = await api.user.goodsListb({ page: 1, merchant_message_id: settings.platformShopId, tag })
    if (reply.code === 1) products.value = arrayOrEmpty(reply.data).slice(0, maxCount)
    else onError?.(getErrorMessage(reply))
    return reply
  })
  return { products, state }
}
