import type { ShopCategory } from '@/records/merchantProduct'
import type { Category } from './categories'

declare module '@/api/replies' {
  interface Replies {
    /** Returns the categories of the platform, or the product categories of a merchant. */
    'user.index_getClassify': MsgPayload<(Category & ShopCategory)[] | null>
  }
}
