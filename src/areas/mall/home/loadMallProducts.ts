import { api, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { ListedMallProduct } from '@/records/mall'

interface MallProductFilter {
  page?: number
  limit?: number
  category_id?: number
  search_words?: string
  /** Tag that the operator has given to products, such as "爆品" for bestsellers. */
  tag?: string | 1
  /** Load only products that earn users a commission for sharing them. */
  share_scale?: 1
  /** Load only limited offers that are still running at this Unix time. */
  end_time?: string
}

/** Loads products of the platform mall. The server wraps the list in a second `data` object. */
export async function loadMallProducts(filter: MallProductFilter): Promise<Reply<ListedMallProduct[]>> {
  const reply = await api.third_goods.doGetGoodsList({ source: 0, ...filter })
  return { ...reply, data: arrayOrEmpty(reply.data?.data?.list) }
}
