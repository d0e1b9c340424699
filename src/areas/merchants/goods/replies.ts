import type { Numeric } from '@/common/numeric'
import type { ReviewRecord } from '@/records/review'

declare module '@/api/replies' {
  interface Replies {
    /** One page of a product's reviews, and the sum of these reviews' star ratings. */
    'user.GoodDiscuss': [rows?: ReviewRecord[] | null, stars?: Numeric] | null
  }

  interface RequestParams {
    'user.GoodDiscuss': { page: Numeric; good_id: Numeric }
  }
}
