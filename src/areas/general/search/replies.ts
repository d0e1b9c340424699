/*
 * Adds the product and shop search to the shared API types, with `SearchResults` as its reply.
 */
import type { Numeric } from '@/common/numeric'
import type { SearchResults } from './search'

declare module '@/api/replies' {
  interface Replies {
    'user.goodsMerchantSearch': SearchResults | null
  }

  interface RequestParams {
    'user.goodsMerchantSearch': { type: Numeric; keyword: string; page: Numeric; number: Numeric }
  }
}
