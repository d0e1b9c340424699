import { parseUrl } from '@/runtime'
import { isPage } from '@/runtime/pages'
import { isSafeLink } from '@/runtime/safeLinks'

/** Whether scanned text is a link to an app page that is safe to open. Anybody can create a QR code with a link. */
export const isSafePageLink = (target: string) => isPage(parseUrl(target).path) && isSafeLink(target)
