import { getCurrentInstance, inject, onMounted, onUnmounted, type InjectionKey } from 'vue'
import type { Query } from './pageUrl'
import { stack, type Page, type PageEvent } from './stack'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** Returns the page that contains the current component. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('only within a page')
  return page
}

/** Returns the query parameters of the current page's URL: `const { id } = usePageQuery()`. */
export const usePageQuery = (): Partial<Query> => usePage().query

/** Returns a function that changes the title of the current page. */
export function useSetTitle() {
  const page = usePage()
  return function setTitle(title: string) {
    page.title = title
  }
}

/**
 * Focuses the page's first text field when the user opens the page, so that the user can type immediately. Doesn't move
 * the focus when the user returns to the page.
 */
export function useInitialFocus() {
  const page = usePage()
  const instance = getCurrentInstance()
  function focusFirstField() {
    if (!page.isNew) return
    // A page with several root elements starts with an empty text node, which has no `closest`.
    const firstNode = instance?.proxy?.$el as Node | undefined
    const pageElement = firstNode?.parentElement?.closest('.page')
    pageElement?.querySelector<HTMLElement>('input, textarea')?.focus({ preventScroll: true })
  }
  onMounted(focusFirstField)
}

export const isTopPage = (page: Page) => stack.top === page

/**
 * Creates a composable such as `onShow`. The composable calls a listener whenever the page receives the event, until
 * the component is unmounted.
 */
function createPageHook<Value = void>(event: PageEvent) {
  return (listener: (value: Value) => unknown) => {
    const { hooks } = usePage()
    const listeners = hooks.get(event) ?? new Set()
    hooks.set(event, listeners.add(listener))
    onUnmounted(() => listeners.delete(listener))
  }
}

/**
 * Calls the listener whenever the page appears: when it opens, and when the user returns to it from another page or
 * another app. `from` is 'app' if the user returns from another app or from the login page. In that case, keep open
 * sheets and selections:
 *
 *     onShow((from) => from !== 'app' && (isSheetOpen.value = false))
 */
export const onShow = createPageHook<'app' | undefined>('show')
/** Calls the listener whenever the user returns to the page, but not when the page opens. */
export function onReturn(listener: (from?: 'app') => unknown) {
  // A new page receives its first 'show' event before the next microtask.
  let isOpening = true
  queueMicrotask(() => (isOpening = false))
  onShow((from) => {
    if (isOpening) return undefined
    return listener(from)
  })
}
/** Calls the listener when an action has failed or its result is unknown, so that the page can reload its data. */
export const onRefetch = createPageHook('refetch')
/**
 * Calls the listener before an action is sent. If the listener returns a promise, the action waits for it, for example
 * until data has loaded.
 */
export const onBeforeSubmit = createPageHook('beforeSubmit')
/**
 * Calls the listener right before a payment is sent, so that the listener can load the current price. If the returned
 * promise rejects with an `AbortedError`, the payment isn't sent.
 */
export const onBeforePayment = createPageHook('beforePayment')
/** Calls the listener when the user leaves the page, opens another page above it, or switches to another app. */
export const onHide = createPageHook('hide')
/**
 * Calls the listener when the user pulls down the page, if the page sets `pullToRefresh`. If the listener returns a
 * promise, a spinner is shown until the promise is settled.
 */
export const onPullDownRefresh = createPageHook('pullDown')
/** Calls the listener when the user gets near the end of the page, so that it can load more. */
export const onReachBottom = createPageHook('reachBottom')
/** Calls the listener with the scroll position in px whenever the page is scrolled. */
export const onPageScroll = createPageHook<number>('scroll')
