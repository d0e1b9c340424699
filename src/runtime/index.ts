export { pageUrl, parseUrl, type Query, type QueryValues } from './pageUrl'
export { $emit, $on, useEvent } from './events'
export {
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
export {
  back,
  backTo,
  emitToTopPage,
  ensureLoaded,
  ensurePageLoaded,
  push,
  pushUrl,
  relaunch,
  relaunchUrl,
  waitForRefetch,
  refetchTopPage,
  replace,
  replaceUrl,
  createPageCheck,
  switchTab,
} from './stack'
