import type { Numeric } from '@/common/same'
import type { NewsArticle } from '@/records/public'

declare module '@/api/replies' {
  interface Replies {
    /** One article for an `id`, those of a kind for a `type`. */
    'user.getNewsList': NewsArticle | NewsArticle[] | null
  }

  interface Asks {
    'user.getNewsList': { id?: Numeric; type?: Numeric; type_two?: Numeric }
  }
}
