import type { Ref } from 'vue'

/**
 * Adds the text of a search field to the requests of a paged list. If the user changes the text, the requests still use
 * the old text until the list restarts. Otherwise, the list would mix the results of two searches:
 *
 *     const list = usePagedList(withKeyword(text, (page, keywords) => api.merchant.getExploreShop({ page, keywords })))
 */
export function withKeyword<Result>(searchText: Ref<string>, requestPage: (page: number, keywords: string) => Result) {
  let keywords = ''
  return (page: number, isReload: boolean) => {
    const isNewSearch = page === 1 && !isReload
    if (isNewSearch) keywords = searchText.value
    return requestPage(page, keywords)
  }
}
