import { inject, onUnmounted, type InjectionKey } from 'vue'
import type { Query } from './pageUrl'
import { stack, type Page, type PageEvent } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that a component stands on. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('only within a page')
  return page
}

/** What the page was opened with: `const { id } = usePageQuery()`. A key that wasn't given is absent. */
export const usePageQuery = (): Partial<Query> => usePage().query

/** Changes the text of the title bar. */
export function useSetTitle() {
  const page = usePage()
  return (title: string) => void (page.title = title)
}

export const isTop = (page: Page) => stack.top === page

function createPageHook<Value = void>(event: PageEvent) {
  return (listener: (value: Value) => unknown) => {
    const { hooks } = usePage()
    const all = hooks.get(event) ?? new Set()
    hooks.set(event, all.add(listener))
    onUnmounted(() => all.delete(listener))
  }
}

/**
 * Each time the page comes on top: when it is opened, when one comes back to it or to the app. What one had begun there
 * stays for whoever only comes back to the app, or has had to sign in:
 *
 *     onShow((from) => from !== 'app' && (choosing.value = false))
 */
export const onShow = createPageHook<'app' | undefined>('show')
/** Each time one comes back to the page, or to the app, but not when the page opens. */
export function onReturn(listener: (from?: 'app') => unknown) {
  // A page is shown in the same moment in which it is made.
  let opening = true
  queueMicrotask(() => (opening = false))
  onShow((from) => (opening ? undefined : listener(from)))
}
/** A deed was refused, or its answer lost: what the page shows may no longer be true. */
export const onRefetch = createPageHook('refetch')
/** Something is about to be done, which waits for a promise: what the page doesn't know yet, the deed would take for nothing. */
export const onBeforeSubmit = createPageHook('beforeSubmit')
/** Each time the page is covered or left, or the app goes to the back. */
export const onHide = createPageHook('hide')
/** The user pulled the page down (`pull` in the page's settings). The indicator waits for a promise. */
export const onPullDownRefresh = createPageHook('pullDown')
/** The end of the content is near. */
export const onReachBottom = createPageHook('reachBottom')
/** The page scrolled; gives the distance from its top in px. */
export const onPageScroll = createPageHook<number>('scroll')
