import { getApiBaseUrl } from '@/api/request'
import { usePage } from '@/runtime'
import { isTopPage } from '@/runtime/page'
import { $navTo } from './navigate'

/**
 * Returns a function that sends users to the page where they can download the app. The function waits until they have
 * read the message on the current page, and does nothing if they leave this page first:
 *
 *     const openAppDownload = useAppDownloadRedirect()
 */
export function useAppDownloadRedirect(readingTime = 300) {
  const page = usePage()
  function openDownloadPage() {
    if (isTopPage(page)) $navTo(`${getApiBaseUrl()}/index/index/download`)
  }
  return () => void setTimeout(openDownloadPage, readingTime)
}
