import { parseUrl, refetchTopPage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Path of a page, or its URL with a query, as `pageUrl` returns it. */
export type PageTarget = PagePath | `/${string}`

/** Opens a page. If the page is already open on top, reloads its data instead. */
export function openOrRefetchPage(target: PageTarget) {
  const url = target.startsWith('/') ? target : `/${target}`
  return isUrlOfTopPage(url) ? refetchTopPage() : $navTo(url)
}

/** Whether the page on top has the path of `url` and at least the same query parameters. */
function isUrlOfTopPage(url: string) {
  const { top } = stack
  const { path, query } = parseUrl(url)
  if (top?.path !== path) return false
  return Object.entries(query).every(([name, value]) => top.query[name] === value)
}
