import { getApiBaseUrl } from '@/api/request'
import { usePage } from '@/runtime'
import { isTopPage } from '@/runtime/page'
import { $navTo } from './navigate'

/**
 * Returns a function that opens the page where users can download the app. The function first gives users time to read
 * a message on the current page. It does nothing if they leave the page in the meantime:
 *
 *     const openAppDownload = useAppDownloadRedirect()
 */
export function useAppDownloadRedirect(readingTime = 300) {
  const page = usePage()
  function openDownloadPage() {
    const isStillHere = isTopPage(page)
    if (isStillHere) $navTo(`${getApiBaseUrl()}/index/index/download`)
  }
  return () => void setTimeout(openDownloadPage, readingTime)
}
