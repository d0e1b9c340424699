import { parseUrl } from '@/runtime'
import { isSafeLink } from '@/runtime/safeLinks'
import { isPage } from '@/runtime/pages'

/** Whether a scanned text links to an app page that is safe to open. Anybody can create a code with such a link. */
export const isSafePageLink = (target: string) => isPage(parseUrl(target).path) && isSafeLink(target)
