import { parseUrl } from '@/runtime'
import { isSafeLink } from '@/runtime/safeLinks'
import { isPage } from '@/runtime/pages'

/** Whether a scanned text names a page of the app that may be opened for whoever made the code. */
export const isSafePageLink = (target: string) => isPage(parseUrl(target).path) && isSafeLink(target)
