import type { Ref } from 'vue'

/**
 * Asks for the pages of a list with a word that is typed above it. Further pages go with the first, whatever is typed
 * meanwhile:
 *
 *     const list = usePagedList(withWord(text, (page, keywords) => api.merchant.getExploreShop({ page, keywords })))
 */
export function withWord<Answer>(typed: Ref<string>, ask: (page: number, keywords: string) => Answer) {
  let keywords = ''
  return (page: number) => {
    if (page === 1) keywords = typed.value
    return ask(page, keywords)
  }
}
