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

/** Loads a page of nearby products (`goods`) or nearby shops (`merchant`) that match the keyword. */
export function searchNearbyProductsOrShops(target: keyof SearchResults, keyword: string, page: number) {
  const productType = 1
  const shopType = 2
  const type = target === 'goods' ? productType : shopType
  return api.user.goodsMerchantSearch({ type, keyword, page, number: pageSize })
}

/** Id of the farmers' market, which has its own shop page. */
const farmersMarketId = 3006

/** Opens a product or shop from the search results. */
export function openSearchResult(
  path: 'pages/merchant/commodity/commodity' | 'pages/merchant/shop/shop',
  id: number | undefined,
) {
  const isFarmersMarket = isSameNumber(id, farmersMarketId)
  return push(isFarmersMarket ? 'pages/merchant/shop/nongCommerce' : path, { id })
}

/** Returns the keywords of the user's past searches, oldest first. */
export const getSearchHistory = () => storage.get('historyList') ?? []

export function addToSearchHistory(keyword: string) {
  const pastKeywords = getSearchHistory()
  if (!pastKeywords.includes(keyword)) storage.set('historyList', [...pastKeywords, keyword])
}
