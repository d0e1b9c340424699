import { api, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { push } from '@/runtime'
import type { ShownMallGoods } from './goods'
import type { MallGoodsRow } from '@/records/mall'

interface Wanted {
  page?: number
  limit?: number
  category_id?: number
  search_words?: string
  /** A list of the mall by its name, such as 爆品. */
  tag?: string | 1
  /** Only goods that pay whoever shares them. */
  share_scale?: 1
  /** Unix second at which a limited offer must still run. */
  end_time?: string
}

/** Goods of the mall; the server packs them twice. */
export async function askMallGoods(wanted: Wanted): Promise<Reply<MallGoodsRow[]>> {
  const reply = await api.third_goods.doGetGoodsList({
    source: 0,
    ...wanted,
  })
  return { ...reply, data: arrayOrEmpty(reply.data?.data?.list) }
}

export const openMallGoods = ({ id, type }: ShownMallGoods, resale: boolean) =>
  push('pages/third_goods/goods/goods', { id, isSell: resale ? 1 : undefined, type })
