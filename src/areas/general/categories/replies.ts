import type { ShopClassRecord } from '@/records/merchantGoods'
import type { Category } from './categories'

declare module '@/api/replies' {
  interface Replies {
    /** The platform's own, or those of a merchant. */
    'user.index_getClassify': MsgPayload<(Category & ShopClassRecord)[] | null>
  }
}
