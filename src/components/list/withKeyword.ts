import type { Ref } from 'vue'

/**
 * Asks for the pages of a list with a word that is typed above it. What is typed counts once it is searched for: further
 * pages, and a list that is loaded again, go with the word before:
 *
 *     const list = usePagedList(withKeyword(text, (page, keywords) => api.merchant.getExploreShop({ page, keywords })))
 */
export function withKeyword<Answer>(typed: Ref<string>, ask: (page: number, keywords: string) => Answer) {
  let keywords = ''
  return (page: number, again: boolean) => {
    if (page === 1 && !again) keywords = typed.value
    return ask(page, keywords)
  }
}
