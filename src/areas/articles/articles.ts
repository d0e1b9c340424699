import { api } from '@/api'
import type { NewsArticle } from '@/records/public'
import { push, pushUrl } from '@/runtime'

export const getArticle = (id: string | number | undefined) => api.user.getNewsList<NewsArticle>({ id })

/** Some articles have a page of their own. */
export const openArticle = ({ id, url }: NewsArticle) =>
  url ? pushUrl(`${url}?id=${id}`) : push('pages/index/newsDetail', { id })
