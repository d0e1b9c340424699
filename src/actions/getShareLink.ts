import type { PagePath } from '@/runtime/pages'
import { settings } from '@/common/settings'
import { pageUrl, type QueryValues } from '@/runtime/pageUrl'

/** The web build's host, with its scheme. */
export const webBaseUrl = /^https?:/.test(settings.webHost) ? settings.webHost : `https://${settings.webHost}`

/**
 * The address of a page in the web build, for codes and messages to people outside the app:
 * `getShareLink('pages/third_goods/goods/goods', { id, distribution_id: store.userInfo.id ?? '' })`.
 * The web host knows the pages with and without a "/" before the "#"; `bare` leaves it out.
 */
export function getShareLink(path: PagePath, query: QueryValues, bare = false) {
  return `${webBaseUrl}/index/school/index${bare ? '' : '/'}#${pageUrl(path, query)}`
}
