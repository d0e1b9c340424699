import { renewTop } from '@/runtime'
import type { PagePath } from '@/runtime/pages'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Where one sees what was done: a page, or its address with `pageUrl`. */
export type Place = PagePath | `/${string}`

/** Opens that page; whoever stands on it already sees it anew. */
export function lookAt(place: Place) {
  const { top } = stack
  const url = place.startsWith('/') ? place : `/${place}`
  return top && [top.url, `/${top.path}`].includes(url) ? renewTop() : $navTo(url)
}
