import type { Found } from './search'

declare module '@/api/replies' {
  interface Replies {
    'user.goodsMerchantSearch': Found | null
  }
}
