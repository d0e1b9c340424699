import { api } from '@/api'
import type { NewsArticle } from '@/records/public'
import { push, pushUrl } from '@/runtime'

/** One article to read; without a text there is none. */
export async function getArticle(id: string | number | undefined) {
  const reply = await api.user.getNewsList<NewsArticle | null>({ id })
  return { ...reply, data: reply.data?.details ? reply.data : undefined }
}

/** Some articles have a page of their own. */
export const openArticle = ({ id, url }: NewsArticle) =>
  url ? pushUrl(`${url}?id=${id}`) : push('pages/index/newsDetail', { id })
