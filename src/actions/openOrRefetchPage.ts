import { parseUrl, refetchTopPage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Where one sees what was done: a page, or its address with `pageUrl`. */
export type PageTarget = PagePath | `/${string}`

/** Opens that page; whoever stands on it already sees it anew. */
export function openOrRefetchPage(place: PageTarget) {
  const { top } = stack
  const url = place.startsWith('/') ? place : `/${place}`
  const { path, query } = parseUrl(url)
  // Its own address may say more.
  const here = top?.path === path && Object.entries(query).every(([key, value]) => top.query[key] === value)
  return here ? refetchTopPage() : $navTo(url)
}
