import { stillHere } from '@/runtime'
import { $navTo } from './navigate'
import { webAddress } from './shareLink'

/** Whoever took part without the app is led to it, once he could read how it went. */
export function offerApp(readingTime = 300) {
  const here = stillHere()
  setTimeout(() => here() && $navTo(`${webAddress}/index/index/download`), readingTime)
}
