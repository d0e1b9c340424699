import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { NewsArticle } from '@/records/adsAndNews'
import { push, pushUrl } from '@/runtime'

/** Loads an article. In the reply, `data` is undefined if the article doesn't exist or has no text. */
export async function loadArticle(id: Numeric | undefined) {
  const reply = await api.user.getNewsList({ id })
  const article = Array.isArray(reply.data) ? reply.data[0] : reply.data
  const hasText = Boolean(article?.details)
  return { ...reply, data: hasText ? article : undefined }
}

/** Loads a list of articles without their text. */
export async function loadArticles(filter: { type: number; type_two?: Numeric }) {
  const reply = await api.user.getNewsList(filter)
  return { ...reply, data: arrayOrEmpty<NewsArticle>(reply.data) }
}

/** Opens an article on its own page (`url`) if it has one, or else on the general article page. */
export function openArticle({ id, url }: NewsArticle) {
  if (url) return pushUrl(`${url}?id=${id}`)
  return push('pages/index/newsDetail', { id })
}
