import { parseUrl, renewTop } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Where one sees what was done: a page, or its address with `pageUrl`. */
export type Place = PagePath | `/${string}`

/** Opens that page; whoever stands on it already sees it anew. */
export function lookAt(place: Place) {
  const { top } = stack
  const url = place.startsWith('/') ? place : `/${place}`
  const { path, query } = parseUrl(url)
  // Its own address may say more.
  const here = top?.path === path && Object.entries(query).every(([key, value]) => top.query[key] === value)
  return here ? renewTop() : $navTo(url)
}
