import type { Numeric } from '@/common/same'

declare module '@/api/replies' {
  interface Replies {
    /** Whether the government pays a part of his meals. */
    'user.getCanteen': { status?: Numeric } | null
    'user.createOrderT': { order_id?: number } | null
  }
}
