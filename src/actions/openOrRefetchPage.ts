import { parseUrl, refetchTopPage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Path of a page, or its URL with a query, as `pageUrl` returns it. */
export type PageTarget = PagePath | `/${string}`

/** Opens a page, or reloads its data if the user is already there. */
export function openOrRefetchPage(target: PageTarget) {
  const url = target.startsWith('/') ? target : `/${target}`
  return isTopPage(url) ? refetchTopPage() : $navTo(url)
}

/** Whether `url` is the page on top, which may have been opened with further query parameters. */
function isTopPage(url: string) {
  const { top } = stack
  const { path, query } = parseUrl(url)
  if (top?.path !== path) return false
  return Object.entries(query).every(([name, value]) => top.query[name] === value)
}
