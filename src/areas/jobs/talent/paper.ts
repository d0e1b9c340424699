import { getApiBaseUrl } from '@/api/request'
import { openInBrowser } from '@/platform/app'

/** A paper of the bureau, which the phone's own browser fetches. */
export const openPaper = (path: string) => openInBrowser(getApiBaseUrl() + path)
