import type { Numeric } from '@/common/numeric'
import type { Found } from './search'

declare module '@/api/replies' {
  interface Replies {
    'user.goodsMerchantSearch': Found | null
  }

  interface RequestParams {
    'user.goodsMerchantSearch': { type: Numeric; keyword: string; page: Numeric; number: Numeric }
  }
}
