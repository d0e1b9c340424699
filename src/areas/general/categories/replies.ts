import type { Numeric } from '@/common/numeric'
import type { ShopCategory } from '@/records/merchantProduct'
import type { Category } from './categories'

declare module '@/api/replies' {
  interface Replies {
    /** Returns the categories of the platform, or the product categories of a merchant. */
    'user.index_getClassify': MsgPayload<(Category & ShopCategory)[] | null>
  }

  interface RequestParams {
    /**
     * Lists the platform's main categories (`type` 0), the subcategories of a category, or a merchant's own product
     * categories. Each edition of the app (`app_type`) has its own categories.
     */
    'user.index_getClassify':
      | { type: Numeric; app_type?: Numeric }
      | { classify_id: Numeric; app_type?: Numeric }
      | { merchant_message_id: Numeric }
  }
}
