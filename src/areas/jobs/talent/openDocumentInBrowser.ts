import { getApiBaseUrl } from '@/api/request'
import { openInBrowser } from '@/platform/app'

/** Opens a document from the API server in the phone's browser, which can download it. */
export const openDocumentInBrowser = (path: string) => openInBrowser(getApiBaseUrl() + path)
