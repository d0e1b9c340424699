/*
 * Adds the reply types of three calls to the shared `Replies` interface.
 */
import type { ListedGoods } from '@/records/goods'

declare module '@/api/replies' {
  interface Replies {
    'user.Edition': InMsg<string>
    /** Whether somebody answers the hotline. */
    'user.isshow': { code?: number } | null
    'user.goodsListb': ListedGoods[] | null
  }
}
