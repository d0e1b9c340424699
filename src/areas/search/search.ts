/*
 * Searches the mall, the goods of merchants and the shops by keyword, one page at a time, and
 * keeps past keywords in storage under `historyList`. Goods and shops come from the same call,
 * told apart by `type`, and each search takes its own list out of the reply.
 */
import { api, type Reply } from '@/api'
import { askMallGoods } from '@/areas/mall/lists'
import { storage } from '@/common/storage'
import type { MerchantListRow } from '@/records/merchant'

/** A merchant's goods as the search finds it. */
export interface FoundGoods {
  id?: number
  good_img?: string
  good_name?: string
  good_introduce?: string
  good_price?: string | number
  good_price_unit?: string
  good_sales_num?: number
  merchant_name?: string
}

/**
 * Replaces only `data`, so callers can still tell a refusal from an empty result by the reply's
 * other fields.
 */
const narrow = <From, To>(reply: Reply<From>, pick: (data: From) => To): Reply<To> => ({
  ...reply,
  data: pick(reply.data),
})

export const searchMall = (search_words: string, page: number) => askMallGoods({ page, limit: 20, search_words })

export async function searchGoods(keyword: string, page: number) {
  const reply = await api.user.goodsMerchantSearch<{ goods?: FoundGoods[] } | null>({
    type: 1,
    keyword,
    page,
    number: 15,
  })
  // Data that is null or lacks `goods` becomes an empty list.
  return narrow(reply, (data) => data?.goods ?? [])
}

export async function searchShops(keyword: string, page: number) {
  const reply = await api.user.goodsMerchantSearch<{ merchant?: MerchantListRow[] } | null>({
    type: 2,
    keyword,
    page,
    number: 15,
  })
  return narrow(reply, (data) => data?.merchant ?? [])
}

/** Past keywords, the oldest first; one that is searched again keeps its place. */
export const pastKeywords = () => storage.get('historyList') ?? []

export function rememberKeyword(keyword: string) {
  const past = pastKeywords()
  if (!past.includes(keyword)) storage.set('historyList', [...past, keyword])
}
