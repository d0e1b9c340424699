import { parseUrl } from '@/runtime'
import { isSafeLink } from '@/runtime/safeLinks'
import { isPage } from '@/runtime/pages'

/** Whether a scanned text links to a page of the app that is safe to open. Anybody can make a code with such a link. */
export const isSafePageLink = (target: string) => isPage(parseUrl(target).path) && isSafeLink(target)
