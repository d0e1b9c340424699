import type { NewsArticle } from '@/records/public'

declare module '@/api/replies' {
  interface Replies {
    /** One article for an `id`, those of a kind for a `type`. */
    'user.getNewsList': NewsArticle | NewsArticle[] | null
  }
}
