import type { Area } from './area.ts'
import { account } from './areas/account.ts'
import { addressArea } from './areas/addresses.ts'
import { billArea } from './areas/bills.ts'
import { campaignArea } from './areas/campaigns.ts'
import { cartArea } from './areas/cart.ts'
import { claimArea } from './areas/claims.ts'
import { cooperationArea } from './areas/cooperation.ts'
import { couponArea } from './areas/coupons.ts'
import { deviceArea } from './areas/devices.ts'
import { favouriteArea } from './areas/favourites.ts'
import { groupBuyingArea } from './areas/groupBuying.ts'
import { giftArea } from './areas/gifts.ts'
import { groupLeaders } from './areas/groupLeaders.ts'
import { mall } from './areas/mall.ts'
import { mallOrders } from './areas/mallOrders.ts'
import { membership } from './areas/membership.ts'
import { merchantApplicationArea } from './areas/merchantApplication.ts'
import { merchantHomeArea } from './areas/merchantHome.ts'
import { merchantBillArea } from './areas/merchantBills.ts'
import { merchantListArea } from './areas/merchantLists.ts'
import { merchantMemberArea } from './areas/merchantMembers.ts'
import { merchantOrderArea } from './areas/merchantOrders.ts'
import { merchantProfileArea } from './areas/merchantProfile.ts'
import { noticeArea } from './areas/notices.ts'
import { orderArea } from './areas/orders.ts'
import { pointsMallArea } from './areas/pointsMall.ts'
import { productArea } from './areas/products.ts'
import { promotionArea } from './areas/promotions.ts'
import { services } from './areas/services.ts'
import { settingsArea } from './areas/settings.ts'
import { shopOrderArea } from './areas/shopOrders.ts'
import { shopArea } from './areas/shops.ts'
import { smartOrderArea } from './areas/smartOrders.ts'
import { start } from './areas/start.ts'
import { takeawayArea } from './areas/takeaway.ts'
import { ticketArea } from './areas/tickets.ts'
import { traceArea } from './areas/traces.ts'
import { valueBuyArea } from './areas/valueBuy.ts'
import { wallet } from './areas/wallet.ts'
import { webPages } from './areas/webPages.ts'
import { withdrawalArea } from './areas/withdrawals.ts'
import { workbenchArea } from './areas/workbench.ts'

/** Every area's endpoints. A new area gets its line here. */
export const areas: Area[] = [
  account,
  addressArea,
  billArea,
  campaignArea,
  cartArea,
  claimArea,
  cooperationArea,
  couponArea,
  deviceArea,
  favouriteArea,
  groupBuyingArea,
  giftArea,
  groupLeaders,
  mall,
  mallOrders,
  membership,
  merchantApplicationArea,
  merchantHomeArea,
  merchantBillArea,
  merchantListArea,
  merchantMemberArea,
  merchantOrderArea,
  merchantProfileArea,
  noticeArea,
  orderArea,
  pointsMallArea,
  productArea,
  promotionArea,
  services,
  settingsArea,
  shopArea,
  shopOrderArea,
  smartOrderArea,
  start,
  takeawayArea,
  ticketArea,
  traceArea,
  valueBuyArea,
  wallet,
  webPages,
  withdrawalArea,
  workbenchArea,
]
