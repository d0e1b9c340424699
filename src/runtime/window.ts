import type { PagePath } from './pages'

/** How a page's window looks and behaves. */
export interface WindowSettings {
  /** Text of the title bar; an empty text leaves the bar empty. */
  title?: string
  /** What a page is called whose bar stays empty, for those who hear it. */
  accessibleTitle?: string
  /** The page draws its own header, with `NavBar`. */
  customNavBar?: boolean
  /** The page reloads when it is pulled down. */
  pullToRefresh?: boolean
  /** The page may be dragged past its ends. */
  bounce?: boolean
  scrollbar?: boolean
  /** Distance in px from the end of the content at which the page loads more. */
  reachBottomDistance?: number
  /** How the page comes in when it is opened, and in how many ms. */
  openAnimation?: readonly ['fade' | 'slide' | 'pop', number]
  /** The bar above the on-screen keyboard. */
  accessoryBar?: boolean
  /** Another app opens this page. Going back from here leads back to that app. */
  backQuitsApp?: boolean
  /**
   * The page opens something else by itself, and would do so again whenever the phone has closed the app. So the app comes
   * back with the page below.
   */
  skipOnRestore?: boolean
  /** A button in the title bar that leads to the home tab. */
  homeButton?: boolean
  smallTitle?: boolean
  /**
   * Colour of the title bar, "#cf3c35", also of one that the page draws itself. Text and clock on it are white. A page
   * may change it: `usePage().settings.bar = undefined`.
   */
  barColor?: `#${string}`
  /** The accent colour of the area fades out at the top: an area's first page, pages about one thing. */
  accentGradient?: boolean
}

declare module 'vue' {
  interface ComponentCustomOptions {
    /** A page's own window: `defineOptions({ window: { title: '收藏' } })`. */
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

/** The accent colour of each area, by the folder its pages lie in or how their names begin; the longest match holds. */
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

export function getAccentClass(path: string) {
  const folders = Object.keys(accents) as (keyof typeof accents)[]
  const match = folders.filter((folder) => path.startsWith(folder)).sort((a, b) => b.length - a.length)[0]
  return accents[match ?? 'pages/']
}
