import type { Numeric } from '@/common/numeric'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'

/** What buyers say of a goods, page by page, and the sum of the stars they gave. */
export async function goodsReviews(good_id: Numeric, page = 1) {
  const reply = await api.user.GoodDiscuss({ page, good_id })
  const [rows, stars] = Array.isArray(reply.data) ? reply.data : []
  return { ...reply, data: { list: arrayOrEmpty(rows), stars: Number(stars) || 0 } }
}

/** What `GoodsReviews` shows. The page asks for it, since the part itself stands only once the goods is there. */
export const useGoodsReviews = (goods: Numeric) =>
  useAsyncData(() => goodsReviews(goods), { errorMessage: '', optional: true })
