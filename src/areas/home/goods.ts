import { shallowRef } from 'vue'
import { api } from '@/api'
import { settings } from '@/common/settings'
import type { ListedGoods } from '@/records/goods'
import { useOnce } from '@/actions/once'

/** The first goods that the platform's own shop has under a tag: `const goods = usePlatformGoods('会员', 3)`. */
export function usePlatformGoods(tag: string, most: number, refused?: (msg: string) => void) {
  const goods = shallowRef<ListedGoods[]>([])
  useOnce(async () => {
    const reply = await api.user.goodsListb({
      page: 1,
      merchant_message_id: settings.platformShop,
      tag,
    })
    if (reply.code === 1) goods.value = (reply.data ?? []).filter(Boolean).slice(0, most)
    else refused?.(reply.msg)
    return reply
  })
  return goods
}
