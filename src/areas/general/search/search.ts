import { api } from '@/api'
import { isSameNumber } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { MerchantListRow } from '@/records/merchant'
import { push } from '@/runtime'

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

export interface Found {
  goods?: FoundGoods[]
  merchant?: MerchantListRow[]
}

export const pageSize = 15

/** One page of what merchants nearby sell, or of the merchants themselves. */
export const searchLocal = (kind: keyof Found, keyword: string, page: number) =>
  api.user.goodsMerchantSearch({ type: kind === 'goods' ? 1 : 2, keyword, page, number: pageSize })

/** This merchant has a storefront of its own kind. */
const farm = 3006

export const openFound = (path: 'pages/merchant/commodity/commodity' | 'pages/merchant/shop/shop', id?: number) =>
  push(isSameNumber(id, farm) ? 'pages/merchant/shop/nongCommerce' : path, { id })

/** Past keywords, the oldest first; one that is searched again keeps its place. */
export const pastKeywords = () => storage.get('historyList') ?? []

export function rememberKeyword(keyword: string) {
  const past = pastKeywords()
  if (!past.includes(keyword)) storage.set('historyList', [...past, keyword])
}
