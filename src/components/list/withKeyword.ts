import { shallowRef, type Ref } from 'vue'
import type { Reply } from '@/api'
import type { PageRequest } from './usePagedList'

/**
 * Adds the text of a search field, or another filter, to the requests of a paged list. If the user changes the text,
 * the requests still use the old text until the list restarts. Otherwise, the list would mix the results of two
 * searches:
 *
 *     const list = usePagedList(withKeyword(text, (page, keywords) => api.merchant.getExploreShop({ page, keywords })))
 *
 * `list.keywords` contains the text of the latest search, for example to tell users that nothing was found.
 *
 * With `clearOnPullDown`, a pull-down gesture ends the search. The text and the filtered rows stay until the server has
 * returned the new rows.
 */
export function withKeyword<Filter extends string | number, Data>(
  searchText: Ref<Filter | ''>,
  requestPage: (page: number, keywords: Filter | '') => Promise<Reply<Data>>,
  { clearOnPullDown = false } = {},
) {
  const keywords = shallowRef<Filter | ''>('')
  /** Incremented whenever the list loads its first page, so that a late reply doesn't end a newer search. */
  let searchCount = 0

  async function requestFilteredPage(page: number, { isReload, isPullDown }: PageRequest) {
    if (page > 1) return requestPage(page, keywords.value)
    searchCount++
    if (isPullDown && clearOnPullDown) return requestUnfilteredPage()
    if (!isReload) keywords.value = searchText.value
    return requestPage(page, keywords.value)
  }

  /** Requests the first page without a filter. If this succeeds, also clears the search field. */
  async function requestUnfilteredPage() {
    const currentSearch = searchCount
    const previousText = searchText.value
    const reply = await requestPage(1, '')
    const isLatestSearch = currentSearch === searchCount
    if (!isLatestSearch || reply.code !== 1) return reply
    keywords.value = ''
    // Keep any text that the user has entered since the request started.
    if (searchText.value === previousText) searchText.value = ''
    return reply
  }
  return Object.assign(requestFilteredPage, { keywords })
}
