import { inject, onUnmounted, type InjectionKey } from 'vue'
import type { Query } from './address'
import { stack, type Page, type PageEvent } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that a component stands on. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('only within a page')
  return page
}

/** What the page was opened with: `const { id } = useQuery()`. A key that wasn't given is absent. */
export const useQuery = (): Partial<Query> => usePage().query

/** Changes the text of the title bar. */
export function useTitle() {
  const page = usePage()
  return (title: string) => void (page.title = title)
}

export const isTop = (page: Page) => stack.top === page

function hook<Value = void>(event: PageEvent) {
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
export const onShow = hook<'app' | undefined>('show')
/** Each time one comes back to the page, or to the app, but not when the page opens. */
export function onReturn(listener: (from?: 'app') => unknown) {
  // A page is shown in the same moment in which it is made.
  let opening = true
  queueMicrotask(() => (opening = false))
  onShow((from) => (opening ? undefined : listener(from)))
}
/** A deed was refused, or its answer lost: what the page shows may no longer be true. */
export const onRenew = hook('renew')
/** Something is about to be done, which waits for a promise: what the page doesn't know yet, the deed would take for nothing. */
export const onDeed = hook('deed')
/** Each time the page is covered or left, or the app goes to the back. */
export const onHide = hook('hide')
/** The user pulled the page down (`pull` in the page's settings). The indicator waits for a promise. */
export const onPullDownRefresh = hook('pullDown')
/** The end of the content is near. */
export const onReachBottom = hook('reachBottom')
/** The page scrolled; gives the distance from its top in px. */
export const onPageScroll = hook<number>('scroll')
