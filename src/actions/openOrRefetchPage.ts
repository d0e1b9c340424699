import { parseUrl, refetchTopPage } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Path of a page, or a URL with query parameters from `pageUrl`. */
export type PageTarget = PagePath | `/${string}`

/** Opens a page. If the page is already open on top, reloads its data instead. */
export function openOrRefetchPage(target: PageTarget) {
  const url = target.startsWith('/') ? target : `/${target}`
  return isUrlOfTopPage(url) ? refetchTopPage() : $navTo(url)
}

/** Whether the page on top has the same path as `url` and all of its query parameters. */
function isUrlOfTopPage(url: string) {
  const { top } = stack
  const { path, query } = parseUrl(url)
  if (top?.path !== path) return false
  return Object.entries(query).every(([name, value]) => top.query[name] === value)
}
