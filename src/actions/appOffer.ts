import { usePage } from '@/runtime'
import { isTop } from '@/runtime/page'
import { $navTo } from './navigate'
import { webAddress } from './shareLink'

/**
 * Whoever took part without the app is led to it, once he could read how it went, unless he has left the page:
 *
 *     const offerApp = useAppOffer()
 */
export function useAppOffer(readingTime = 300) {
  const page = usePage()
  return () => void setTimeout(() => isTop(page) && $navTo(`${webAddress}/index/index/download`), readingTime)
}
