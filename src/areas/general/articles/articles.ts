import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { NewsArticle } from '@/records/adsAndNews'
import { push, pushUrl } from '@/runtime'

/** Loads an article with its text. `data` is undefined if there is no such article, or if it has no text. */
export async function loadArticle(id: Numeric | undefined) {
  const reply = await api.user.getNewsList({ id })
  const article = Array.isArray(reply.data) ? reply.data[0] : reply.data
  return { ...reply, data: article?.details ? article : undefined }
}

/** Loads a list of articles without their texts. */
export async function loadArticles(filter: { type: number; type_two?: Numeric }) {
  const reply = await api.user.getNewsList(filter)
  return { ...reply, data: arrayOrEmpty<NewsArticle>(reply.data) }
}

/** Opens an article. Some articles have their own page. */
export const openArticle = ({ id, url }: NewsArticle) =>
  url ? pushUrl(`${url}?id=${id}`) : push('pages/index/newsDetail', { id })
