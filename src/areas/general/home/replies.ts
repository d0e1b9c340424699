import type { Numeric } from '@/common/numeric'
import type { ListedProduct } from '@/records/listedProduct'

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': MsgPayload<string>
    /** `code` is 1 if the hotline is available, and 0 if it isn't. */
    'user.isshow': { code?: number } | null
    'user.goodsListb': ListedProduct[] | null
  }

  interface RequestParams {
    'user.goodsListb':
      | { page: Numeric; merchant_message_id: Numeric; tag: string }
      | { page: Numeric; category_id: Numeric; limit: Numeric; source: Numeric }
  }
}
