export { pageUrl, parseUrl, type Query, type QueryValues } from './pageUrl'
export { $emit, $on, useEvent } from './events'
export {
  onBeforePayment,
  onBeforeSubmit,
  onHide,
  onPageScroll,
  onPullDownRefresh,
  onReachBottom,
  onRefetch,
  onReturn,
  onShow,
  useInitialFocus,
  usePage,
  usePageQuery,
  useSetTitle,
} from './page'
export { ensureLoaded, ensurePageLoaded } from './ensureLoaded'
export { back, backTo, push, pushUrl, relaunch, relaunchUrl, replace, replaceUrl, switchTab } from './navigation'
export { emitToTopPage, waitForRefetch, refetchTopPage, createPageCheck } from './stack'
