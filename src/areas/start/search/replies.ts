/*
 * Types what the search for goods and merchants is asked and what it answers.
 */
import type { Numeric } from '@/common/same'
import type { Found } from './search'

declare module '@/api/replies' {
  interface Replies {
    'user.goodsMerchantSearch': Found | null
  }

  interface Asks {
    'user.goodsMerchantSearch': { type: Numeric; keyword: string; page: Numeric; number: Numeric }
  }
}
