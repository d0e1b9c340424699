export { pageUrl, parseUrl, type Query, type QueryValues } from './address'
export { $emit, $on, useEvent } from './events'
export {
  onDeed,
  onHide,
  onPageScroll,
  onPullDownRefresh,
  onReachBottom,
  onRenew,
  onReturn,
  onShow,
  usePage,
  useQuery,
  useTitle,
} from './page'
export {
  back,
  backTo,
  fireTop,
  goesOn,
  pageKnown,
  push,
  pushUrl,
  relaunch,
  relaunchUrl,
  renewed,
  renewTop,
  replace,
  replaceUrl,
  stillHere,
  switchTab,
} from './stack'
