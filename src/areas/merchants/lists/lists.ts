import { api, type Reply } from '@/api'
import type { MerchantListRow } from '@/records/merchant'
import type { near } from './near'

interface ClassQuery extends ReturnType<typeof near> {
  classify_one: string
  classify_two: string
  page: number
  keyword: string
  order_by: string
}

/** The shops of a class near a point, page by page. */
export async function shopsOfClass(query: ClassQuery): Promise<Reply<MerchantListRow[] | null>> {
  const reply = await api.user.index_getGasList({ ...query, number: '' })
  return { ...reply, data: reply.data?.data ?? null }
}
