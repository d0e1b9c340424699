import type { ListedProduct } from '@/records/listedProduct'

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': MsgPayload<string>
    /** `code` is 1 if the hotline is available, and 0 if it isn't. */
    'user.isshow': { code?: number } | null
    'user.goodsListb': ListedProduct[] | null
  }
}
