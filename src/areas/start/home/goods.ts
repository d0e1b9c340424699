import { shallowRef } from 'vue'
import { useOnce } from '@/actions/once'
import { api, refusal } from '@/api'
import { listOf } from '@/common/given'
import { settings } from '@/common/settings'
import type { ListedGoods } from '@/records/goods'

/** The first goods that the platform's own shop has under a tag: `const { goods } = usePlatformGoods('会员', 3)`. */
export function usePlatformGoods(tag: string, most: number, refused?: (words: string) => void) {
  const goods = shallowRef<ListedGoods[]>([])
  const state = useOnce(async () => {
    const reply = await api.user.goodsListb({ page: 1, merchant_message_id: settings.platformShop, tag })
    if (reply.code === 1) goods.value = listOf(reply.data).slice(0, most)
    else refused?.(refusal(reply))
    return reply
  })
  return { goods, state }
}
