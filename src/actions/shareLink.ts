import type { PagePath } from '@/runtime/pages'
import { settings } from '@/common/settings'
import { pageUrl, type QueryValues } from '@/runtime/address'

/** The web build's host, with its scheme. */
export const webAddress = /^https?:/.test(settings.webHost) ? settings.webHost : `https://${settings.webHost}`

/**
 * The address of a page in the web build, for codes and messages to people outside the app:
 * `shareLink('pages/third_goods/goods/goods', { id, distribution_id: store.userInfo.id ?? '' })`.
 * The web host knows the pages with and without a "/" before the "#"; `bare` leaves it out.
 */
export function shareLink(path: PagePath, query: QueryValues, bare = false) {
  return `${webAddress}/index/school/index${bare ? '' : '/'}#${pageUrl(path, query)}`
}
