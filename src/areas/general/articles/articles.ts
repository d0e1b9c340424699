import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { NewsArticle } from '@/records/adsAndNews'
import { push, pushUrl } from '@/runtime'

/** One article to read; without a text there is none. */
export async function getArticle(id: Numeric | undefined) {
  const reply = await api.user.getNewsList({ id })
  const [article] = [reply.data].flat()
  return { ...reply, data: article?.details ? article : undefined }
}

/** The heads of all articles of a kind. */
export async function getArticles(kind: { type: number; type_two?: Numeric }) {
  const reply = await api.user.getNewsList(kind)
  return { ...reply, data: arrayOrEmpty<NewsArticle>(reply.data) }
}

/** Some articles have a page of their own. */
export const openArticle = ({ id, url }: NewsArticle) =>
  url ? pushUrl(`${url}?id=${id}`) : push('pages/index/newsDetail', { id })
