import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

/** A product in the search results. */
export interface FoundProduct {
  id?: number
  good_img?: string
  good_name?: string
  good_introduce?: string
  good_price?: string | number
  good_price_unit?: string
  good_sales_num?: number
  merchant_name?: string
}

export interface SearchResults {
  goods?: FoundProduct[]
  merchant?: MerchantListRow[]
}

export const pageSize = 15

/** Searches for products (`goods`) or shops (`merchant`) near the user. */
export const searchNearby = (target: keyof SearchResults, keyword: string, page: number) =>
  api.user.goodsMerchantSearch({ type: target === 'goods' ? 1 : 2, keyword, page, number: pageSize })

/** The farmers' market has its own shop page. */
const farmersMarketId = 3006

/** Opens the page of a product or shop in the search results. */
export function openSearchResult(
  path: 'pages/merchant/commodity/commodity' | 'pages/merchant/shop/shop',
  id: number | undefined,
) {
  const isFarmersMarket = isSameNumber(id, farmersMarketId)
  return push(isFarmersMarket ? 'pages/merchant/shop/nongCommerce' : path, { id })
}

/** Returns the keywords that the user has searched for, oldest first. */
export const getSearchHistory = () => storage.get('historyList') ?? []

export function addToSearchHistory(keyword: string) {
  const keywords = getSearchHistory()
  if (!keywords.includes(keyword)) storage.set('historyList', [...keywords, keyword])
}
