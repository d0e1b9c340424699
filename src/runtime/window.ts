import type { PagePath } from './pages'

/** Appearance and behaviour of a page and its title bar. */
export interface WindowSettings {
  /** Text in the title bar. An empty string leaves the title bar empty. */
  title?: string
  /** Title that screen readers announce if the title bar is empty. */
  accessibleTitle?: string
  /** Don't show the default title bar. The page renders its own, usually with `NavBar`. */
  customNavBar?: boolean
  /** Reload the page when the user pulls it down. */
  pullToRefresh?: boolean
  /** Let the user drag the page beyond its ends. */
  bounce?: boolean
  scrollbar?: boolean
  /** Distance from the end of the page, in px, at which the page loads more content. */
  reachBottomDistance?: number
  /** The page's opening animation and its duration in ms. */
  openAnimation?: readonly ['fade' | 'slide' | 'pop', number]
  /** Whether iPhones show an extra bar above the keyboard. They do by default. */
  accessoryBar?: boolean
  /**
   * Close the app when the user goes back. Set this for pages that another app opens, so that the user returns to that
   * app.
   */
  backQuitsApp?: boolean
  /**
   * After the phone has closed the app, don't restore this page but the page below. Set this for pages that immediately
   * open something else, such as the camera, which would open again.
   */
  skipOnRestore?: boolean
  /** Show a button in the title bar that opens the home tab. */
  homeButton?: boolean
  smallTitle?: boolean
  /**
   * Colour of the title bar, such as "#cf3c35". The title and the phone's clock turn white. This also works if the page
   * renders its own `NavBar`. To change the colour later, set `usePage().settings.barColor`.
   */
  barColor?: `#${string}`
  /**
   * Show a gradient in the area's accent colour at the top. Use it for the start page of an area and for detail pages.
   */
  accentGradient?: boolean
}

declare module 'vue' {
  interface ComponentCustomOptions {
    /** Window settings of a page: `defineOptions({ window: { title: '收藏' } })`. */
    window?: WindowSettings
  }
}

export const windowDefaults = { title: 'Lumaro', reachBottomDistance: 160 } satisfies WindowSettings

export const homePage = 'pages/tabBar/index/index' satisfies PagePath

export const tabs = [
  { path: homePage, text: '首页', icon: 'i-house', chosenIcon: 'i-house-fill' },
  {
    path: 'pages/third_goods/cart/cart',
    text: '购物车',
    icon: 'i-shopping-cart-simple',
    chosenIcon: 'i-shopping-cart-simple-fill',
  },
  { path: 'pages/tabBar/information/information', text: '通知', icon: 'i-bell', chosenIcon: 'i-bell-fill' },
  { path: 'pages/tabBar/my/my', text: '我的', icon: 'i-user', chosenIcon: 'i-user-fill' },
] as const satisfies { path: PagePath; text: string; icon: string; chosenIcon: string }[]

export type TabPath = (typeof tabs)[number]['path']

export const isTab = (path: string): path is TabPath => tabs.some((tab) => tab.path === path)

/**
 * CSS classes for the accent colour of each area, keyed by the beginning of the page path. The longest matching key
 * applies.
 */
const accents = {
  'pages/': 'a-shop',
  'pages/appmerchant/': 'a-office',
  'pages/appmerchant/index/purchaseVoucher/companyCoupon': 'a-shop',
  'pages/appmerchant/index/purchaseVoucher/taskVouchers': 'a-shop',
  'pages/appmerchant/index/purchaseVoucher/thirdPartyVouchers': 'a-shop',
  'pages/appmerchant/index/purchaseVoucher/vouchers': 'a-shop',
  'pages/staff/': 'a-office',
  'pages/merchant/members/beingPushed': 'a-office',
  'pages/merchant/members/member': 'a-office',
  'pages/merchant/members/modifyRemark': 'a-office',
  'pages/merchant/members/winningList': 'a-office',
  'pages/wmall/shopper/list/': 'a-office',
  'pages/wmall/shopper/order_detail/': 'a-office',
  'pages/wmall/wmaller/': 'a-office',
  'pages/buysellcattle/': 'a-farm',
  'pages/guanliyuan/': 'a-farm',
  'pages/my/check/procurement': 'a-farm',
  'pages/my/order/niu': 'a-farm',
  'pages/xitong/': 'a-farm',
  'pages/ranking/': 'a-farm',
  'pages/slaughter/': 'a-farm',
  'pages/merchant/roots/': 'a-farm',
  'pages/segmentation/': 'a-farm',
  'pages/doorDupplyChain/': 'a-door',
  'pages/my/driverorder/': 'a-door',
  'pages/kesto/': 'a-door',
  'pages/userModule/school/': 'a-school',
  'pages/userModule/talent/': 'a-school',
  'pages/recruitment/': 'a-school',
  'pages/userModule/community/': 'a-city',
  'pages/userModule/sign/': 'a-city',
  'pages/userModule/housekeeping/': 'a-city',
  'pages/userModule/laundry/': 'a-city',
  'pages/userModule/filialDining/': 'a-city',
  'pages/userModule/waterRate/': 'a-city',
  'pages/userModule/fuelGas/': 'a-city',
  'pages/userModule/rural/': 'a-city',
  'pages/userModule/park/': 'a-city',
  'pages/userModule/vote/': 'a-city',
  'pages/userModule/samecity/': 'a-city',
  'pages/userModule/country/': 'a-city',
  'pages/userModule/epidemic/': 'a-city',
  'pages/userModule/epidemicInfo/': 'a-city',
  'pages/userModule/loans/': 'a-city',
  'pages/registration/': 'a-city',
  'pages/cloud/': 'a-city',
  'pages/Vantel/': 'a-city',
  'pages/zererErav/': 'a-city',
} as const

/** Returns the CSS class for the accent colour of a page's area. */
export function getAccentClass(path: string) {
  const prefixes = Object.keys(accents) as (keyof typeof accents)[]
  const matches = prefixes.filter((prefix) => path.startsWith(prefix))
  const [longestMatch = 'pages/'] = matches.sort((a, b) => b.length - a.length)
  return accents[longestMatch]
}
