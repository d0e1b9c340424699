import { settings } from '@/common/settings'
import type { PagePath } from '@/runtime/pages'
import { pageUrl, type QueryValues } from '@/runtime/pageUrl'

/** Base URL of the app's web version: scheme and host. */
export const webBaseUrl = /^https?:/.test(settings.webHost) ? settings.webHost : `https://${settings.webHost}`

/**
 * Returns a web link to a page of the app, for QR codes and for messages to people who may not have the app:
 * `getShareLink('pages/third_goods/goods/goods', { id, distribution_id: store.userInfo.id ?? '' })`.
 * `omitSlash` leaves out the slash before the "#". The web version accepts both kinds of links.
 */
export function getShareLink(path: PagePath, query: QueryValues, omitSlash = false) {
  const slash = omitSlash ? '' : '/'
  // The web version runs at "/index/school/index". The part after the "#" selects the page.
  return `${webBaseUrl}/index/school/index${slash}#${pageUrl(path, query)}`
}
