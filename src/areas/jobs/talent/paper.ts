import { baseUrl } from '@/api/request'
import { openOutside } from '@/platform/app'

/** A paper of the bureau, which the phone's own browser fetches. */
export const openPaper = (path: string) => openOutside(baseUrl() + path)
