import { api, type Reply } from '@/api'
import type { MerchantListRow } from '@/records/merchant'

interface CategoryQuery {
  latitude: number
  longitude: number
  /** Category ID. */
  classify_one: string
  /** Subcategory ID. */
  classify_two: string
  page: number
  keyword: string
  order_by: string
}

/** Loads one page of the nearby shops in a category or subcategory. */
export async function loadShopsInCategory(query: CategoryQuery): Promise<Reply<MerchantListRow[] | null>> {
  // Despite its name, `index_getGasList` returns all kinds of shops. The app always sends an empty `number`.
  const reply = await api.user.index_getGasList({ ...query, number: '' })
  return { ...reply, data: reply.data?.data ?? null }
}
