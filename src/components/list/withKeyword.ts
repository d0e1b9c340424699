import type { Ref } from 'vue'

/**
 * Adds the text of a search field to the requests of a paged list. A new text takes effect when the list restarts.
 * Until then, all requests use the previous text, so that the list doesn't mix the results of two searches:
 *
 *     const list = usePagedList(withKeyword(text, (page, keywords) => api.merchant.getExploreShop({ page, keywords })))
 */
export function withKeyword<Answer>(searchText: Ref<string>, requestPage: (page: number, keywords: string) => Answer) {
  let keywords = ''
  return (page: number, isReload: boolean) => {
    if (page === 1 && !isReload) keywords = searchText.value
    return requestPage(page, keywords)
  }
}
