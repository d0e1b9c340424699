import { renewTop } from '@/runtime'
import { stack } from '@/runtime/stack'
import { $navTo } from './navigate'

/** Opens the list where the user sees what he has done; where he stands on it already, it only asks anew. */
export function lookAt(url: string) {
  const { top } = stack
  return top && [top.url, `/${top.path}`].includes(url) ? renewTop() : $navTo(url)
}
