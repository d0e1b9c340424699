import { getApiBaseUrl } from '@/api/request'
import { openInBrowser } from '@/platform/app'

/** Opens a document from the API server in the phone's browser, where the user can download it. */
export function openDocumentInBrowser(path: string) {
  const documentUrl = getApiBaseUrl() + path
  return openInBrowser(documentUrl)
}
