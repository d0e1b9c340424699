import type { Numeric } from '@/common/numeric'
import type { NewsArticle } from '@/records/adsAndNews'

declare module '@/api/replies' {
  interface Replies {
    /** Returns one article for an `id`, or a list of articles for a `type`. */
    'user.getNewsList': NewsArticle | NewsArticle[] | null
  }

  interface RequestParams {
    'user.getNewsList': { id?: Numeric; type?: Numeric; type_two?: Numeric }
  }
}
