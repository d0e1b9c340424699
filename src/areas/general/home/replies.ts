import type { ListedProduct } from '@/records/listedProduct'

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': MsgPayload<string>
    /** Whether somebody answers the hotline. */
    'user.isshow': { code?: number } | null
    'user.goodsListb': ListedProduct[] | null
  }
}
