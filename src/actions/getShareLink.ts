import type { PagePath } from '@/runtime/pages'
import { settings } from '@/common/settings'
import { pageUrl, type QueryValues } from '@/runtime/pageUrl'

/** Base URL of the web build's host, including the scheme. */
export const webBaseUrl = /^https?:/.test(settings.webHost) ? settings.webHost : `https://${settings.webHost}`

/**
 * Returns the URL of a page in the web build, for QR codes and for messages to people who may not have the app:
 * `getShareLink('pages/third_goods/goods/goods', { id, distribution_id: store.userInfo.id ?? '' })`.
 * The web host accepts URLs with and without a slash before the "#". Pass `omitSlash` to leave it out.
 */
export function getShareLink(path: PagePath, query: QueryValues, omitSlash = false) {
  const slash = omitSlash ? '' : '/'
  return `${webBaseUrl}/index/school/index${slash}#${pageUrl(path, query)}`
}
