import { getApiBaseUrl } from '@/api/request'
import { usePage } from '@/runtime'
import { isTop } from '@/runtime/page'
import { $navTo } from './navigate'

/**
 * Whoever took part without the app is led to it, once he could read how it went, unless he has left the page:
 *
 *     const offerApp = useAppDownload()
 */
export function useAppDownload(readingTime = 300) {
  const page = usePage()
  return () => void setTimeout(() => isTop(page) && $navTo(`${getApiBaseUrl()}/index/index/download`), readingTime)
}
