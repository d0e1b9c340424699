import { api, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { ListedMallProduct } from '@/records/mall'

interface MallProductFilter {
  page?: number
  limit?: number
  category_id?: number
  search_words?: string
  /** Load only products with this tag, such as "爆品" (bestsellers). If `share_scale` is set, pass 1 instead. */
  tag?: string | 1
  /** Load only products that users can share to earn a commission. */
  share_scale?: 1
  /** Load only limited offers that end after this Unix time. */
  end_time?: string
}

/** Loads a page of the platform mall's products. */
export async function loadMallProducts(filter: MallProductFilter): Promise<Reply<ListedMallProduct[]>> {
  // Every product list of the mall sends `source: 0`.
  const reply = await api.third_goods.doGetGoodsList({ source: 0, ...filter })
  // The server nests the list in a second `data` object.
  return { ...reply, data: arrayOrEmpty(reply.data?.data?.list) }
}
