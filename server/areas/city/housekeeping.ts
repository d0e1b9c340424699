/*
 * Answers requests about housekeeping: browsing services, booking a visit, following the order,
 * and looking up workers, merchants and service halls. Bookings are entries in the shared
 * `serviceOrders` list, and the code changes their status in place. `markOrder` adds an unpaid
 * order, the callbacks registered with the payment module mark it as paid, and then the customer
 * and the merchant move it on. Most of these moves go through `changeServiceOrderStatus`, which
 * checks the current status first. The request handlers find an order through its customer or the
 * owner of its shop, so other users get the same reply as for an order that doesn't exist.
 */
import type { ServiceHall, ServiceOrder } from '../../../src/areas/city/housekeeping/replies.ts'
import { ServiceOrderStatus } from '../../../src/areas/city/housekeeping/serviceOrderStatus.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import {
  cleaningCompanyId,
  findHousekeepingService,
  getMerchantPrice,
  getServicePicturePaths,
  nannyAgencyId,
  popularCategoryIds,
  serviceCategories,
  serviceHalls,
  serviceOrders,
  serviceReviews,
  services,
  workers,
  type BookedService,
  type Service,
} from '../../data/housekeeping.ts'
import { notifyUser } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import { findShopById, findShopByOwner, shops } from '../../data/shops.ts'
import { registerOrderKind, refundOrder } from '../../pay.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Converts a service to the record that the API returns in lists. */
const toServiceListRecord = (service: Service) => ({
  id: service.id,
  good_name: service.name,
  swiper_img: getServicePicturePaths(service),
  min_price: Math.min(...service.variants.map(([, price]) => price)),
})
/**
 * The ID is converted because request fields can be strings. A missing ID becomes NaN, which
 * equals no category ID, so the list is empty.
 */
const getServicesInCategory = (categoryId: unknown) =>
  services.filter((service) => service.categoryId === Number(categoryId)).map(toServiceListRecord)

/** Returns the variants of a service, such as "2 hours". Their IDs are derived from the service's ID. */
const getServiceVariants = ({ id, variants }: Service) =>
  variants.map(([name, price], index) => ({ id: id * 10 + index, specs_name: name, specs_price: String(price) }))

/** Returns the merchants that offer a variant of a service, with the lowest price first. */
function getServiceOffers(serviceId: unknown, variantId: unknown) {
  const service = findHousekeepingService(serviceId)
  // Only this service's variants are searched, so the ID of another service's variant gives no
  // offers. For example, service 12 has the variant IDs 120, 121 and so on. IDs stay unique across
  // services only while a service has at most ten variants.
  const variant = service && getServiceVariants(service).find(({ id }) => id === Number(variantId))
  if (!service || !variant) return []
  // The same two merchants offer every service; only their prices differ. Both IDs must exist in
  // the shop data, or reading the shop's fields below throws an error.
  const offers = [cleaningCompanyId, nannyAgencyId].map((merchantId) => {
    const shop = findShopById(merchantId)!
    return {
      merchant_id: merchantId,
      merchant_name: shop.merchant_name,
      merchant_address: shop.merchant_address,
      merchant_phone: shop.merchant_phone,
      shop_sales_num: shop.shop_sales_num,
      latitude: String(shop.latitude),
      longitude: String(shop.longitude),
      real_price: getMerchantPrice(merchantId, service, Number(variant.specs_price)).toFixed(2),
    }
  })
  // Prices are strings with two decimals, so they are compared as numbers. As strings, "100.00"
  // would come before "99.00".
  return offers.toSorted((a, b) => Number(a.real_price) - Number(b.real_price))
}

const { cancelled, unpaid, paid, inProgress, finished, confirmed, reviewed, refundRequested, refunded } =
  ServiceOrderStatus

/** Sorts by creation time. Times such as "2026-12-18 16:20:00" can be compared as strings. */
const sortOrdersNewestFirst = (orders: BookedService[]) =>
  orders.toSorted((a, b) => (b.create_time ?? '').localeCompare(a.create_time ?? ''))

/** Converts an order to the record that the API returns, without the fields that only the server needs. */
function toServiceOrderRecord(order: BookedService): ServiceOrder {
  // The rest pattern builds a new object, so the stored order keeps the three fields that are left
  // out here.
  const { user_id: _userId, merchant_id: _merchantId, serviceId: _serviceId, ...record } = order
  return record
}

const findServiceOrderByCustomer = (orderId: unknown, customer: Person) =>
  serviceOrders.find(({ id, user_id }) => id === Number(orderId) && user_id === customer.id)

function getServiceOrdersByShopOwner(owner: Person) {
  // A user without a shop gets `undefined` here. That never equals the numeric merchant ID that
  // `markOrder` stores, so none of those bookings are returned.
  const merchantId = findShopByOwner(owner.id)?.id
  return serviceOrders.filter(({ merchant_id }) => merchant_id === merchantId)
}

const outdatedStatusMessage = '订单状态已经变了，请刷新'

/**
 * Changes the status of an order and returns the reply. If the order no longer has one of the expected statuses, the
 * reply is an error.
 */
function changeServiceOrderStatus(
  order: BookedService | undefined,
  expectedStatuses: readonly number[],
  newStatus: number,
  successMessage: string,
) {
  // Callers pass the result of a lookup directly, so an order that is missing or belongs to
  // someone else ends here.
  if (!order) return refuse('没有找到订单')
  // Nothing is awaited between this check and the assignment, so a repeated request sees the new
  // status. If a customer cancels twice, the second request is refused.
  if (!expectedStatuses.includes(order.status)) return refuse(outdatedStatusMessage)
  order.status = newStatus
  return ok(null, successMessage)
}

const notifyCustomerServiceDone = ({ user_id }: BookedService) =>
  notifyUser(user_id, '家政做完了，等你确认', '/pages/userModule/housekeeping/housekeepingOrder')

/**
 * `tab` must be a key of `merchantTabs`, which means the first status of a tab, such as `paid` or
 * `refundRequested`.
 */
const notifyMerchant = (order: BookedService, title: string, tab: number) =>
  notifyUser(findShopById(order.merchant_id)?.user_id, title, `/pages/userModule/housekeeping/serverOrder?type=${tab}`)

/**
 * Some merchants in the sample data have no user account, so nobody can process their orders in the app. For these
 * merchants, this function completes services at the agreed time and accepts refund requests.
 */
function processOrdersOfMerchantsWithoutAccount() {
  // An order whose shop can't be found also counts as one without an account.
  const ordersToProcess = serviceOrders.filter(({ merchant_id }) => !findShopById(merchant_id)?.user_id)
  for (const order of ordersToProcess) {
    // If the time can't be parsed, `getTime` returns NaN, the comparison is false and the order
    // stays paid.
    const isServiceDue = new Date(order.time!).getTime() <= Date.now()
    // These orders skip `inProgress`, because no merchant is there to start the service. The
    // customer still has to confirm the finished service.
    if (order.status === paid && isServiceDue) {
      order.status = finished
      notifyCustomerServiceDone(order)
    } else if (order.status === refundRequested) {
      order.status = refunded
      refundOrder(order.id)
    }
  }
}

/** Accepts a refund request. Returns undefined if the merchant has no housekeeping order with the given number. */
export function refundServiceOrder(me: Person, orderNumber: unknown) {
  // The search covers only the shops of the logged-in owner and compares order numbers strictly as
  // strings, without converting the argument.
  const order = getServiceOrdersByShopOwner(me).find(({ order_number }) => order_number === orderNumber)
  if (!order) return undefined
  // This check also prevents a second refund, because the status is `refunded` after the first
  // one.
  if (order.status !== refundRequested) return refuse(outdatedStatusMessage)
  // `create_time` starts with the date, so a prefix comparison is enough: "2026-12-18 16:20:00"
  // starts with "2026-12-18".
  const today = formatTime(nowInSeconds(), 'YYYY-MM-DD')
  const wasPlacedToday = order.create_time?.startsWith(today)
  // The real payment service can't refund a payment on the day it was made. Instead, it returns this unrelated error
  // message, which the app recognizes.
  if (wasPlacedToday) return refuse('客户后台通知地址错误')
  // The refund comes before the status change. If it throws an error, the order remains in
  // `refundRequested` and the merchant can try again.
  refundOrder(order.id)
  order.status = refunded
  return ok(null, '退款成功')
}

/**
 * Gives `undefined` in three cases: the order doesn't exist, it belongs to someone else, or it is
 * no longer unpaid. Both payment callbacks below rely on this.
 */
function findUnpaidServiceOrder(orderId: unknown, me: Person) {
  const order = findServiceOrderByCustomer(orderId, me)
  return order?.status === unpaid ? order : undefined
}
registerOrderKind(OrderKind.housekeeping, {
  getPriceOrError({ orderid }, me) {
    const order = findUnpaidServiceOrder(orderid, me)
    // The type of the result carries the meaning: a number is the amount in cents, and a string is
    // the reason why the order can't be paid.
    return order ? toCents(order.price) : '订单不用付款'
  },
  onPaid({ orderid }, me) {
    // Requires that the order is still unpaid, as `getPriceOrError` has checked. Otherwise the
    // lookup gives `undefined` and the next line throws an error.
    const order = findUnpaidServiceOrder(orderid, me)!
    order.status = paid
    notifyMerchant(order, '有人约了家政', paid)
    return order.id
  },
  // Looks at the order ID alone, regardless of customer and status, so it also works for orders
  // that are already paid.
  getShopId: ({ orderid }) => serviceOrders.find(({ id }) => id === Number(orderid))?.merchant_id,
})

/** Order statuses in each tab of the customer's order list. The app requests a tab by its index. */
const customerTabs: number[][] = [
  [cancelled, unpaid, paid, inProgress, finished, confirmed, reviewed, refundRequested, refunded],
  [unpaid],
  [paid, inProgress, finished],
  [confirmed, reviewed],
  [refundRequested, refunded],
]
/** Order statuses in each tab of the merchant's order list. The app requests a tab by the first status in it. */
const merchantTabs: Record<string, number[]> = {
  [paid]: [paid, inProgress, finished],
  [confirmed]: [confirmed, reviewed],
  [cancelled]: [cancelled],
  [refundRequested]: [refundRequested, refunded],
}

/** ID of the merchant category that contains all housekeeping merchants. */
const housekeepingCategoryId = 112

/** Request handlers for housekeeping services, their orders, the register of domestic workers, and service halls. */
export const housekeepingArea: Area = {
  Nhome: {
    getClassify: () => ok(serviceCategories),
    // The result keeps the order of `serviceCategories`, not the order of `popularCategoryIds`.
    getHotClassify: () => ok(serviceCategories.filter(({ id }) => popularCategoryIds.includes(id))),
    getGoodsFormHotClassify: ({ cateId }) => ok(getServicesInCategory(cateId)),
    getGoodsFormClassify({ cateId }) {
      // An unknown category is refused here, whereas `getGoodsFormHotClassify` answers with an
      // empty list.
      const category = serviceCategories.find(({ id }) => id === Number(cateId))
      return category ? ok([{ name: category.name, goods: getServicesInCategory(cateId) }]) : refuse('没有这类服务')
    },
    getGoods({ goodId }) {
      const service = findHousekeepingService(goodId)
      if (!service) return refuse('这项服务已经下架')
      // The IDs in `specs` are the ones that `getMerchant` expects as `goodSpecsId` and
      // `markOrder` as `specsId`.
      return ok({
        ...toServiceListRecord(service),
        good_service_content: `<p>${service.description}</p>`,
        specs: getServiceVariants(service),
      })
    },
    getGoodsComment({ goodId, page }) {
      // No sorting is needed for new reviews, because `userToEvaluate` inserts them at the front
      // of the list.
      const reviews = serviceReviews.filter(({ serviceId }) => serviceId === Number(goodId))
      const reviewRecords = reviews.map(({ serviceId: _serviceId, ...review }) => review)
      return ok(paginate(reviewRecords, page))
    },
    getMerchant: ({ goodId, goodSpecsId }) => ok(getServiceOffers(goodId, goodSpecsId)),

    markOrder: requireLogin(({ goodId, specsId, merchantId, addressId, time }, { me }) => {
      const service = findHousekeepingService(goodId)
      // The request only selects an offer. The price is calculated again on the server, so a price
      // sent by the app has no effect.
      const offer = getServiceOffers(goodId, specsId).find(({ merchant_id }) => merchant_id === Number(merchantId))
      const address = findAddress(me.id, addressId)
      if (!service || !offer) return refuse('商家不再提供这项服务')
      if (!address) return refuse('请选择服务地址')
      // JavaScript reads a date without a time as UTC if it is written with dashes. With slashes,
      // Node.js reads it as local time.
      const visitTime = Date.parse(String(time).replaceAll('-', '/'))
      // The negated comparison also refuses times that can't be parsed, because NaN > x is false.
      // Written as `visitTime <= Date.now()`, the check would let NaN through.
      if (!(visitTime > Date.now())) return refuse('请重新选择服务时间')
      const id = nextId()
      // This always finds a variant, because `getServiceOffers` returns offers only if the variant
      // exists.
      const variant = getServiceVariants(service).find(({ id: variantId }) => variantId === Number(specsId))!
      // The order stores its own copy of names, price and address, so later changes to the service
      // or the address don't affect it. The order number joins a prefix, the time in seconds and
      // the ID, which keeps numbers apart within the same second.
      serviceOrders.push({
        id,
        status: unpaid,
        user_id: me.id,
        merchant_id: offer.merchant_id,
        serviceId: service.id,
        order_number: `JZ${nowInSeconds()}${id}`,
        good_name: service.name,
        good_thumb: getServicePicturePaths(service)[0],
        specs_name: variant.specs_name,
        merchant_name: offer.merchant_name,
        price: offer.real_price,
        time: String(time),
        create_time: formatTime(nowInSeconds()),
        nickname: address.nickname,
        phone: address.phone,
        detailed_address: `${address.address?.replaceAll('/', '')}${address.detailed_address}`,
      })
      // The payment callbacks above read the order ID from a field with this same name.
      return ok({ orderid: id }, '下单成功')
    }),

    getNhomeOrderList: requireLogin(({ page, type }, { me }) => {
      // This has to run before the filter below, because it can move orders to another status. It
      // covers the orders of all customers, not just this one.
      processOrdersOfMerchantsWithoutAccount()
      // A missing or unknown tab index gives an empty list.
      const tabStatuses = customerTabs[Number(type)] ?? []
      const myOrders = serviceOrders.filter(({ user_id, status }) => user_id === me.id && tabStatuses.includes(status))
      return ok(paginate(sortOrdersNewestFirst(myOrders), page).map(toServiceOrderRecord))
    }),
    getOrderInfo: requireLogin(({ orderid }, { me }) => {
      const order = findServiceOrderByCustomer(orderid, me)
      return order ? ok(toServiceOrderRecord(order)) : refuse('没有找到订单')
    }),
    cancelOrder: requireLogin(({ orderid }, { me }) =>
      changeServiceOrderStatus(findServiceOrderByCustomer(orderid, me), [unpaid], cancelled, '取消成功'),
    ),
    userEndOrder: requireLogin(({ orderid }, { me }) =>
      changeServiceOrderStatus(findServiceOrderByCustomer(orderid, me), [finished], confirmed, '确认成功'),
    ),
    refundOrder: requireLogin(({ orderid, refund_desc }, { me }) => {
      if (!refund_desc) return refuse('请填写取消原因')
      const order = findServiceOrderByCustomer(orderid, me)
      // Once the customer has confirmed the service, a refund can no longer be requested, because
      // `confirmed` isn't among the expected statuses.
      const reply = changeServiceOrderStatus(
        order,
        [paid, inProgress, finished],
        refundRequested,
        '申请成功，等待商家退款',
      )
      // Code 1 means that the status was changed, so the order exists and the merchant is told
      // only once per request.
      if (reply.code === 1) notifyMerchant(order!, '有人想退家政的钱，等你答复', refundRequested)
      return reply
    }),
    userToEvaluate: requireLogin((fields, { me }) => {
      const order = findServiceOrderByCustomer(fields.orderid, me)
      // Moving from `confirmed` to `reviewed` limits each order to one review.
      const reply = changeServiceOrderStatus(order, [confirmed], reviewed, '评价成功')
      if (reply.code === 1) {
        const { user_nickname, image } = me.record
        serviceReviews.unshift({
          serviceId: order!.serviceId,
          user_nickname,
          image,
          merchant_name: order!.merchant_name,
          evaluate_xing: Number(fields.evaluate_xing),
          evaluate_content: String(fields.evaluate_content ?? ''),
          evaluate_img: [String(fields.evaluate_img ?? '')],
          create_time: formatTime(nowInSeconds()),
        })
      }
      return reply
    }),

    merchantOrderList: requireLogin(({ page, type }, { me }) => {
      // For an unknown tab, the optional chaining gives `undefined`, so the filter drops every
      // order.
      const ordersInTab = getServiceOrdersByShopOwner(me).filter(({ status }) => merchantTabs[type]?.includes(status))
      return ok(paginate(sortOrdersNewestFirst(ordersInTab), page).map(toServiceOrderRecord))
    }),
    merchantToOrder: requireLogin(({ orderid, status }, { me }) => {
      const order = getServiceOrdersByShopOwner(me).find(({ id }) => id === Number(orderid))
      // A merchant can only go from paid to in progress and from there to finished. Finishing an
      // order that is merely paid is refused. Refunds aren't handled here but in
      // `refundServiceOrder`.
      switch (Number(status)) {
        case inProgress:
          return changeServiceOrderStatus(order, [paid], inProgress, '开始服务')
        case finished: {
          const reply = changeServiceOrderStatus(order, [inProgress], finished, '服务完成，等用户确认')
          if (reply.code === 1) notifyCustomerServiceDone(order!)
          return reply
        }
        default:
          return refuse('不能这样修改订单')
      }
    }),
  },
  merchant: {
    getHousePeopleInfo({ id }) {
      const worker = workers.find(({ housePeople }) => housePeople.id === Number(id))
      return worker ? ok(worker) : refuse('没有找到这位从业人员')
    },
    addComment: requireLogin(({ id, score }) => {
      if (!workers.some(({ housePeople }) => housePeople.id === Number(id))) return refuse('没有找到这位从业人员')
      // A missing score becomes NaN and is refused like 0.
      return Number(score) >= 1 ? ok() : refuse('请先评分')
    }),
    Housekeeping({ page, keywords }) {
      const searchText = String(keywords ?? '').trim()
      // Every name includes an empty search text, so a request without keywords returns all
      // housekeeping merchants that have a name.
      const matches = shops.filter(
        (shop) => shop.classify_one === housekeepingCategoryId && shop.merchant_name?.includes(searchText),
      )
      const shopRecords = paginate(matches, page).map((shop) => ({
        id: shop.id,
        merchant_name: shop.merchant_name,
        merchant_img: shop.merchant_img,
        shop_sales_num: shop.shop_sales_num,
        merchant_label: String(shop.merchant_label ?? ''),
        merchant_address: shop.merchant_address,
        latitude: shop.latitude,
        longitude: shop.longitude,
        vip: shop.id === cleaningCompanyId ? 1 : 0,
      }))
      return ok(shopRecords)
    },
    cityLife({ id, keywords, latitude, longitude }) {
      // With an ID, the reply is a single hall; without one, it is a list.
      if (id) {
        const hall = serviceHalls.find((serviceHall) => serviceHall.id === Number(id))
        return hall ? ok(hall) : refuse('没有找到这家服务馆')
      }
      const matches = serviceHalls.filter(({ name }) => name?.includes(String(keywords ?? '').trim()))
      // Without a location there is no distance to sort by, so the halls keep their stored order.
      if (!latitude) return ok(matches)
      const userLocation = { lat: latitude, lng: longitude }
      const getDistance = (hall: ServiceHall) =>
        getDistanceInMetres(userLocation, { lat: hall.latitude, lng: hall.longitude })
      return ok(matches.toSorted((a, b) => getDistance(a) - getDistance(b)))
    },
  },
}
