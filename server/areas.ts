import type { Area } from './area.ts'
import { merchantApplicationArea } from './areas/backOffice/application.ts'
import { merchantBillArea } from './areas/backOffice/bills.ts'
import { claimArea } from './areas/backOffice/claims.ts'
import { cooperationArea } from './areas/backOffice/cooperation.ts'
import { deviceArea } from './areas/backOffice/devices.ts'
import { merchantHomeArea } from './areas/backOffice/home.ts'
import { shopOrderArea } from './areas/backOffice/orders.ts'
import { productArea } from './areas/backOffice/products.ts'
import { merchantProfileArea } from './areas/backOffice/profile.ts'
import { smartOrderArea } from './areas/backOffice/smartOrders.ts'
import { withdrawalArea } from './areas/backOffice/withdrawals.ts'
import { workbenchArea } from './areas/backOffice/workbench.ts'
import { busArea } from './areas/city/buses.ts'
import { canteenArea } from './areas/city/canteen.ts'
import { communityArea } from './areas/city/community.ts'
import { epidemicArea } from './areas/city/epidemic.ts'
import { forumArea } from './areas/city/forum.ts'
import { homestayArea } from './areas/city/homestays.ts'
import { hospitalArea } from './areas/city/hospital.ts'
import { housekeepingArea } from './areas/city/housekeeping.ts'
import { laundryArea } from './areas/city/laundry.ts'
import { loanArea } from './areas/city/loans.ts'
import { memberShopArea } from './areas/city/memberShop.ts'
import { smartHomeArea } from './areas/city/smartHome.ts'
import { utilityArea } from './areas/city/utilities.ts'
import { villageArea } from './areas/city/villages.ts'
import { whistleArea } from './areas/city/whistle.ts'
import { addressArea } from './areas/customer/addresses.ts'
import { billArea } from './areas/customer/bills.ts'
import { favouriteArea } from './areas/customer/favourites.ts'
import { orderArea } from './areas/customer/orders.ts'
import { settingsArea } from './areas/customer/settings.ts'
import { walletArea } from './areas/customer/wallet.ts'
import { datingEventArea } from './areas/dating/events.ts'
import { datingMemberArea } from './areas/dating/members.ts'
import { datingSquareArea } from './areas/dating/square.ts'
import { doorAccountArea } from './areas/doors/account.ts'
import { doorOrderArea } from './areas/doors/orders.ts'
import { doorPeopleArea } from './areas/doors/people.ts'
import { doorRepairArea } from './areas/doors/repair.ts'
import { doorStoreArea } from './areas/doors/store.ts'
import { doorWaybillArea } from './areas/doors/waybills.ts'
import { cattleArchiveArea } from './areas/farm/archives.ts'
import { beefOrderArea } from './areas/farm/beefOrders.ts'
import { farmCentreArea } from './areas/farm/centre.ts'
import { chipArea } from './areas/farm/chips.ts'
import { tradeDocumentArea } from './areas/farm/documents.ts'
import { feedingArea } from './areas/farm/feeding.ts'
import { herdArea } from './areas/farm/herd.ts'
import { meatPlantArea } from './areas/farm/meatPlants.ts'
import { noticeBoardArea } from './areas/farm/notices.ts'
import { marketPenArea } from './areas/farm/pens.ts'
import { cattlePriceArea } from './areas/farm/prices.ts'
import { beefReportArea } from './areas/farm/reports.ts'
import { researchArea } from './areas/farm/research.ts'
import { earTagArea } from './areas/farm/tags.ts'
import { vetArea } from './areas/farm/vet.ts'
import { farmVideoArea } from './areas/farm/video.ts'
import { freightOrderArea } from './areas/freight/orders.ts'
import { freightPeopleArea } from './areas/freight/people.ts'
import { accountArea } from './areas/general/account.ts'
import { complaintArea } from './areas/general/complaints.ts'
import { noticeArea } from './areas/general/notices.ts'
import { startupArea } from './areas/general/start.ts'
import { webPageArea } from './areas/general/webPages.ts'
import { recruitmentArea } from './areas/jobs/recruitment.ts'
import { talentArea } from './areas/jobs/talent.ts'
import { mallArea } from './areas/mall/home.ts'
import { mallMembershipArea } from './areas/mall/membership.ts'
import { mallOrderArea } from './areas/mall/orders.ts'
import { cartArea } from './areas/merchants/cart.ts'
import { merchantListArea } from './areas/merchants/lists.ts'
import { merchantOrderArea } from './areas/merchants/orders.ts'
import { shopArea } from './areas/merchants/shops.ts'
import { takeawayArea } from './areas/merchants/takeaway.ts'
import { traceArea } from './areas/merchants/traces.ts'
import { campaignArea } from './areas/offers/campaigns.ts'
import { couponArea } from './areas/offers/coupons.ts'
import { giftArea } from './areas/offers/gifts.ts'
import { groupBuyingArea } from './areas/offers/groupBuying.ts'
import { groupLeaderArea } from './areas/offers/groupLeaders.ts'
import { merchantMemberArea } from './areas/offers/members.ts'
import { pointsMallArea } from './areas/offers/pointsMall.ts'
import { promotionArea } from './areas/offers/promotions.ts'
import { ticketArea } from './areas/offers/tickets.ts'
import { valueBuyArea } from './areas/offers/valueBuy.ts'
import { schoolCardArea } from './areas/school/card.ts'
import { enrolmentArea } from './areas/school/enrolment.ts'

/** The request handlers of all areas. Add new areas here. */
export const areas: Area[] = [
  accountArea,
  addressArea,
  beefOrderArea,
  beefReportArea,
  billArea,
  busArea,
  campaignArea,
  canteenArea,
  cartArea,
  cattleArchiveArea,
  cattlePriceArea,
  chipArea,
  claimArea,
  communityArea,
  cooperationArea,
  couponArea,
  deviceArea,
  doorAccountArea,
  doorOrderArea,
  doorPeopleArea,
  doorRepairArea,
  doorStoreArea,
  doorWaybillArea,
  farmCentreArea,
  earTagArea,
  enrolmentArea,
  epidemicArea,
  farmVideoArea,
  favouriteArea,
  feedingArea,
  forumArea,
  freightPeopleArea,
  freightOrderArea,
  groupBuyingArea,
  giftArea,
  groupLeaderArea,
  herdArea,
  hospitalArea,
  homestayArea,
  laundryArea,
  loanArea,
  housekeepingArea,
  datingEventArea,
  datingMemberArea,
  datingSquareArea,
  mallArea,
  mallOrderArea,
  marketPenArea,
  meatPlantArea,
  mallMembershipArea,
  memberShopArea,
  merchantApplicationArea,
  merchantHomeArea,
  merchantBillArea,
  merchantListArea,
  merchantMemberArea,
  merchantOrderArea,
  merchantProfileArea,
  noticeArea,
  noticeBoardArea,
  orderArea,
  pointsMallArea,
  productArea,
  promotionArea,
  recruitmentArea,
  researchArea,
  schoolCardArea,
  complaintArea,
  settingsArea,
  shopArea,
  shopOrderArea,
  smartHomeArea,
  smartOrderArea,
  startupArea,
  talentArea,
  takeawayArea,
  ticketArea,
  traceArea,
  tradeDocumentArea,
  utilityArea,
  valueBuyArea,
  vetArea,
  villageArea,
  walletArea,
  webPageArea,
  whistleArea,
  withdrawalArea,
  workbenchArea,
]
