import { DutyStatus } from '../../../src/areas/merchants/takeaway/dutyStatus.ts'
import type { TakeawayRecord } from '../../../src/areas/merchants/takeaway/takeawayOrder.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { DeliveryState } from '../../../src/records/deliveryState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { creditUserBalance } from '../../data/credits.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import { notifyUser } from '../../data/notices.ts'
import { addOrder, findOrderById, orders, createRiderFields, type Order } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { registerOrderKind, refundOrder } from '../../pay.ts'
import { getBannerPath } from '../../pictures/paths.ts'
import { nowInSeconds, table } from '../../tables.ts'
import {
  updateCartAndStockAfterPayment,
  getOrderTotalsOrError,
  parseRequestedProducts,
  payCommissionForSharedProducts,
} from './orders.ts'

const isTakeawayOrErrand = ({ order_type }: Order) =>
  order_type === OrderKind.takeaway || order_type === OrderKind.errand
const getTakeawaysAndErrands = () => orders.filter(isTakeawayOrErrand)

/** The users who work as riders, with the coordinates that their phones last reported. */
const riders = table('riders', (): { user_id: number; status: number; lat: number; lng: number }[] => [
  { user_id: 104, status: DutyStatus.off, lat: 29.5487, lng: 106.5566 },
])
const findRiderByUser = (user: Person) => riders.find(({ user_id }) => user_id === user.id)
const isRiderOfOrder = (user: Person, order: Order) => order.rider_id === user.id

/** Returns the ID of the shop that sold an order, or 0 for an errand. `merchant_message_id` contains the whole shop. */
const getSellingShopId = ({ merchant_message_id: shop }: Order) => (shop ? Number(shop.id) : 0)

/** Whether the user owns the shop that sold an order. */
function isSellerOfOrder(user: Person, order: Order) {
  const sellingShopId = getSellingShopId(order)
  if (!sellingShopId) return false
  return findShopByOwner(user.id)?.id === sellingShopId
}

// ---- Prices ----

/** Returns the delivery fee: 3 yuan for up to two kilometres, plus 1 yuan for each further kilometre or part of it. */
function getDeliveryFeeInCents(distanceInMetres: number) {
  const startedKilometres = Math.ceil(distanceInMetres / 1000)
  const furtherKilometres = Math.max(0, startedKilometres - 2)
  const baseFee = 300
  const feePerFurtherKilometre = 100
  return baseFee + feePerFurtherKilometre * furtherKilometres
}

/** Distance to assume for addresses without coordinates, such as those whose region was chosen from a list. */
const assumedDeliveryDistanceInMetres = 3000

interface PickupPlace {
  lat?: string | number
  lng?: string | number
}

/** Returns the fee for a delivery to one of the buyer's addresses in cents, or an error message. */
function getDeliveryFeeOrError(pickupPlace: PickupPlace | undefined, addressId: unknown, buyer: Person) {
  const address = findAddress(buyer.id, addressId)
  if (!address) return '请选择配送地址'
  if (!pickupPlace || !Number(pickupPlace.lat)) return '没有找到这个地方'
  const hasCoordinates = Boolean(address.lat)
  const distance = hasCoordinates ? getDistanceInMetres(pickupPlace, address) : assumedDeliveryDistanceInMetres
  return getDeliveryFeeInCents(distance)
}

/** The lightest and the heaviest errand that customers can order. */
const errandWeightInKilograms = { min: 6, max: 20 }

/** Returns the rider's fee for an errand in cents, or an error message. */
function getErrandFeeOrError({ lat, lng, weight, address_id }: Fields, buyer: Person) {
  const kilograms = Number(weight)
  const { min, max } = errandWeightInKilograms
  const isWeightValid = kilograms >= min && kilograms <= max
  if (!isWeightValid) return '请选择商品重量'

  const deliveryFee = getDeliveryFeeOrError({ lat, lng }, address_id, buyer)
  if (typeof deliveryFee === 'string') return deliveryFee
  const errandSurcharge = 200
  const weightSurcharge = 100 * (kilograms - min)
  return deliveryFee + errandSurcharge + weightSurcharge
}

const packagingFeePerItemInCents = 200

/** Returns the total and the fees of a takeaway in cents, or an error message. */
function getTakeawayPricesOrError(fields: Fields, buyer: Person) {
  const requestedLines = parseRequestedProducts(fields.goods_message)
  const pricedOrder = getOrderTotalsOrError(requestedLines, fields.shop_id, buyer)
  if (typeof pricedOrder === 'string') return pricedOrder

  const shop = findShopById(fields.shop_id)
  const deliveryFee = getDeliveryFeeOrError(shop, fields.address_id, buyer)
  if (typeof deliveryFee === 'string') return deliveryFee

  const itemCount = requestedLines.reduce((sum, { num }) => sum + Number(num), 0)
  // Shops set `takefood_bz` to "0.00" if they don't charge for packaging.
  const isPackagingFree = shop?.takefood_bz === '0.00'
  const packagingFee = isPackagingFree ? 0 : packagingFeePerItemInCents * itemCount
  const total = pricedOrder.totalInCents + packagingFee + deliveryFee
  return { packagingFee, deliveryFee, lines: pricedOrder.lines, total }
}
type TakeawayPrices = Exclude<ReturnType<typeof getTakeawayPricesOrError>, string>

registerOrderKind(OrderKind.takeaway, {
  getPriceOrError(fields, me) {
    if (!fields.canteen_time) return '请选择配送时间'
    const prices = getTakeawayPricesOrError(fields, me)
    return typeof prices === 'string' ? prices : prices.total
  },
  onPaid(fields, me, cents) {
    const { shop_id, address_id, canteen_time, remarks = '' } = fields
    const { packagingFee, deliveryFee, lines } = getTakeawayPricesOrError(fields, me) as TakeawayPrices
    updateCartAndStockAfterPayment(lines, me)
    const orderId = addOrder(me.id, {
      order_type: OrderKind.takeaway,
      cents,
      lines,
      shopId: Number(shop_id),
      address_id,
      canteen_time,
      remarks,
      takefood_status: DeliveryState.waiting,
      takefood_bz: toYuan(packagingFee),
      takefood_ps: toYuan(deliveryFee),
    })
    payCommissionForSharedProducts(lines, orderId, fields.share_user_id)
    return orderId
  },
})
registerOrderKind(OrderKind.errand, {
  getPriceOrError(fields, me) {
    // The request for an errand's fee contains the same values under shorter names.
    const { takefood_to_lat: lat, takefood_to_lng: lng, takefood_weight: weight, address_id } = fields
    return getErrandFeeOrError({ lat, lng, weight, address_id }, me)
  },
  onPaid(fields, me, cents) {
    const { takefood_address, takefood_send_time, takefood_weight, address_id, remarks = '' } = fields
    return addOrder(me.id, {
      order_type: OrderKind.errand,
      cents,
      address_id,
      remarks,
      takefood_status: DeliveryState.waiting,
      takefood_ps: toYuan(cents),
      school_data: JSON.stringify({
        to: { address: takefood_address },
        goods: { weight: Number(takefood_weight), send_time: takefood_send_time },
      }),
    })
  },
})

// ---- Order lists and details for customers, shops and riders ----

/** Converts a stored order to the detailed record that the API returns, with the shop's contacts and the address. */
function toDetailedTakeawayRecord(order: Order): TakeawayRecord {
  const shop = findShopById(getSellingShopId(order))
  // Detailed records contain the products in `order_details` instead of `orderDetails`.
  const { orderDetails, ...otherFields } = order as TakeawayRecord
  return {
    ...otherFields,
    merchant_name: shop?.merchant_name,
    merchant_address: shop?.merchant_address,
    merchant_phone: shop?.merchant_phone,
    user_address: order.address_data ? JSON.parse(String(order.address_data)) : null,
    order_details: orderDetails,
  }
}

/**
 * Returns one page of the takeaways and errands that the user has ordered. If the request contains the ID of the user's
 * shop, returns the orders that customers have placed there instead.
 */
export function getTakeawayOrders(fields: Fields, me: Person) {
  const { page, order_type, takefood_status, merchant_message_id: shopId } = fields
  if (shopId && findShopByOwner(me.id)?.id !== Number(shopId)) return refuse('这不是你的店')
  const requestedTypes = String(order_type).split(',').map(Number)
  const matchingOrders = getTakeawaysAndErrands().filter((order) => {
    const belongsToUser = shopId ? isSellerOfOrder(me, order) : order.user_id === me.id
    const hasRequestedStatus = !takefood_status || order.takefood_status === Number(takefood_status)
    return belongsToUser && hasRequestedStatus && requestedTypes.includes(order.order_type)
  })
  const pageSize = 15
  return ok(paginate(matchingOrders, page, pageSize))
}

const isWaitingForRider = (order: Order) =>
  order.status === OrderState.paid && order.takefood_status === DeliveryState.waiting

/** Error message for an action that isn't possible any more because the order's status has changed. */
const statusChangedMessage = '订单状态已经变了，请刷新'

/** Recipient of a notification. `shop` and `kitchen` both notify the shop's owner, but open different pages. */
type Recipient = 'buyer' | 'kitchen' | 'shop' | 'rider'

/** The page that opens when the recipient taps the notification. */
const notificationPages: Record<Recipient, string> = {
  buyer: '/pages/wmall/my/order_detail/order_deteail',
  // The shop's order list, where the shop marks the food as ready.
  kitchen: '/pages/wmall/shopper/list/list',
  shop: '/pages/wmall/shopper/order_detail/order_detail',
  rider: '/pages/wmall/wmaller/order_detail/order_detail',
}

function sendOrderNotification(order: Order, recipient: Recipient, title: string) {
  const shopOwnerId = findShopById(getSellingShopId(order))?.user_id
  // `shop` and `kitchen` only differ in the page that the notification opens.
  const userIds = { buyer: order.user_id, shop: shopOwnerId, kitchen: shopOwnerId, rider: Number(order.rider_id) }
  const pageUrl = `${notificationPages[recipient]}?id=${order.id}`
  notifyUser(userIds[recipient], title, pageUrl)
}

/** The notifications to send when an order reaches a delivery status. */
const statusNotifications: Partial<Record<DeliveryState, [Recipient, title: string][]>> = {
  [DeliveryState.taken]: [
    ['buyer', '骑手接单了'],
    ['kitchen', '骑手接单了，可以开始做'],
  ],
  [DeliveryState.ready]: [['rider', '餐做好了，可以去取']],
  [DeliveryState.onItsWay]: [['buyer', '骑手取到了，正在送来']],
  [DeliveryState.arrived]: [
    ['buyer', '东西送到了'],
    ['shop', '外卖送到了'],
  ],
}

/**
 * Changes an order's delivery status and notifies the people involved. Returns an error reply if the order doesn't have
 * the expected status.
 */
function changeDeliveryStatusAndNotify(order: Order, expectedStatus: DeliveryState, newStatus: DeliveryState) {
  const hasExpectedStatus = order.status === OrderState.paid && order.takefood_status === expectedStatus
  if (!hasExpectedStatus) return refuse(statusChangedMessage)
  Object.assign(order, { takefood_status: newStatus, update_time: formatTime(nowInSeconds()) })
  const notifications = statusNotifications[newStatus] ?? []
  for (const [recipient, title] of notifications) sendOrderNotification(order, recipient, title)
  return ok()
}

/** Returns what a rider has earned with the given orders: the sum of their delivery fees. */
function getRiderEarningsInYuan(deliveredOrders: Order[]) {
  const deliveryFeesInCents = deliveredOrders.map(({ takefood_ps: deliveryFee }) => toCents(deliveryFee as string))
  return toYuan(deliveryFeesInCents.reduce((sum, fee) => sum + fee, 0))
}

export const takeawayArea: Area = {
  leg_work: {
    getBanner: () =>
      ok([
        {
          image: getBannerPath('热豆浆送到家', '桑溪早点铺，五点半开门', 'steaming-bowl.croissant', 'red'),
          url: '/pages/merchant/shop/shop?id=14',
        },
        { image: getBannerPath('忘带东西了', '骑手替你跑一趟', 'motor-scooter.package', 'blue'), url: '' },
      ]),
    getFee: requireLogin(({ merchant_id, address_id }, { me }) => {
      const fee = getDeliveryFeeOrError(findShopById(merchant_id), address_id, me)
      return typeof fee === 'string' ? refuse(fee) : ok(toYuan(fee))
    }),
    getMoney: requireLogin((fields, { me }) => {
      const fee = getErrandFeeOrError(fields, me)
      return typeof fee === 'string' ? refuse(fee) : ok(toYuan(fee))
    }),
    getOrderDetail: requireLogin(({ order_id }, { me }) => {
      const order = findOrderById(order_id)
      const canSeeOrder = order && (order.user_id === me.id || isSellerOfOrder(me, order) || findRiderByUser(me))
      if (!canSeeOrder || !isTakeawayOrErrand(order)) return refuse('没有找到订单')
      return ok(toDetailedTakeawayRecord(order))
    }),
    refund: requireLogin(({ order_id, refund_remarks = '' }, { me }) => {
      const order = findOrderById(order_id)
      if (order?.user_id !== me.id || order.order_type !== OrderKind.takeaway) return refuse('没有找到订单')
      const { paid, sent, received, done } = OrderState
      if (![paid, sent, received, done].includes(order.status)) return refuse(statusChangedMessage)
      Object.assign(order, { status: OrderState.returning, refund_remarks, before_refund: order.status })
      sendOrderNotification(order, 'shop', '有人想退款，等你答复')
      return ok(null, '已提交，等商家处理')
    }),
    doShopEditStatus: requireLogin(({ order_id, status }, { me }) => {
      const order = findOrderById(order_id)
      if (!order || !isSellerOfOrder(me, order)) return refuse('没有找到订单')
      const isFoodReady = Number(status) === DeliveryState.ready
      if (isFoodReady && order.status === OrderState.returning) return refuse('请先处理退款申请')
      if (isFoodReady) return changeDeliveryStatusAndNotify(order, DeliveryState.taken, DeliveryState.ready)

      // Any other requested `status` means that the shop refuses the refund. Restore the status that the order had
      // before the buyer asked for the refund.
      if (order.status !== OrderState.returning) return refuse(statusChangedMessage)
      order.status = Number(order.before_refund ?? OrderState.paid) as OrderState
      sendOrderNotification(order, 'buyer', '商家没有同意退款')
      return ok(null, '已拒绝退款')
    }),
    getRiderInfo: requireLogin((_fields, { me }) => {
      const rider = findRiderByUser(me)
      if (!rider) return refuse('你还不是骑手')
      const ridersOrders = getTakeawaysAndErrands().filter((order) => isRiderOfOrder(me, order))
      const currentOrder = ridersOrders.find(
        ({ status, takefood_status }) => status === OrderState.paid && Number(takefood_status) < DeliveryState.arrived,
      )
      const shop = currentOrder && findShopById(getSellingShopId(currentOrder))

      const deliveredOrders = ridersOrders.filter(({ takefood_status }) => takefood_status === DeliveryState.arrived)
      const today = formatTime(nowInSeconds(), 'YYYY-MM-DD')
      const thisMonth = formatTime(nowInSeconds(), 'YYYY-MM')
      const todaysOrders = deliveredOrders.filter(({ update_time }) => String(update_time).startsWith(today))
      const thisMonthsOrders = deliveredOrders.filter(({ update_time }) => String(update_time).startsWith(thisMonth))
      return ok({
        user: { status: rider.status },
        now_order: currentOrder && {
          ...toDetailedTakeawayRecord(currentOrder),
          merchant_distance: shop ? (getDistanceInMetres(shop, rider) / 1000).toFixed(1) : '',
        },
        today_order_money: getRiderEarningsInYuan(todaysOrders),
        today_order_count: todaysOrders.length,
        month_order_money: getRiderEarningsInYuan(thisMonthsOrders),
        month_order_count: thisMonthsOrders.length,
      })
    }),
    getRiderOrderList: requireLogin(({ type }, { me }) => {
      if (!findRiderByUser(me)) return refuse('你还不是骑手')
      const wantsOwnOrders = Number(type) === 2
      const visibleOrders = getTakeawaysAndErrands().filter((order) => {
        if (!wantsOwnOrders) return isWaitingForRider(order)
        return isRiderOfOrder(me, order) && order.status !== OrderState.refunded
      })
      return ok(visibleOrders.map(toDetailedTakeawayRecord))
    }),
    RiderStatus: requireLogin(({ status }, { me }) => {
      const rider = findRiderByUser(me)
      if (!rider) return refuse('你还不是骑手')
      rider.status = Number(status)
      return ok()
    }),
    // The phones of riders on duty call `loop` every few minutes to report their coordinates.
    loop: requireLogin(({ lat, lng }, { me }) => {
      const rider = findRiderByUser(me)
      if (rider) Object.assign(rider, { lat, lng })
      return ok()
    }),
    doRiderGetOrder: requireLogin(({ order_id }, { me }) => {
      const order = findOrderById(order_id)
      if (findRiderByUser(me)?.status !== DutyStatus.on) return refuse('先打开抢单开关')
      if (!order || !isTakeawayOrErrand(order) || !isWaitingForRider(order)) return refuse('这一单已经被抢了')
      Object.assign(order, createRiderFields(me, nowInSeconds()))
      return changeDeliveryStatusAndNotify(order, DeliveryState.waiting, DeliveryState.taken)
    }),
    doRiderEditStatus: requireLogin(({ order_id, status }, { me }) => {
      const order = findOrderById(order_id)
      if (!order || !isRiderOfOrder(me, order)) return refuse('没有找到订单')
      const isPickup = Number(status) !== DeliveryState.arrived
      if (isPickup) {
        const readyForPickup = order.order_type === OrderKind.errand ? DeliveryState.taken : DeliveryState.ready
        return changeDeliveryStatusAndNotify(order, readyForPickup, DeliveryState.onItsWay)
      }

      const reply = changeDeliveryStatusAndNotify(order, DeliveryState.onItsWay, DeliveryState.arrived)
      if (reply.code === 1) {
        // The customer can now review the order, and the rider receives the delivery fee.
        order.status = OrderState.received
        creditUserBalance(me.id, '配送费', toCents(order.takefood_ps as string))
      }
      return reply
    }),
  },
  coupon: {
    refund: requireLogin(({ out_trade_no }, { me }) => {
      const order = orders.find(({ order_number }) => order_number === out_trade_no)
      if (!order || !(order.user_id === me.id || isSellerOfOrder(me, order))) return refuse('没有找到订单')
      // The shop can only agree to a refund that the buyer has requested. Until a rider accepts the order, buyers can
      // get a refund without asking the shop. Merchants who order from their own shop can do both.
      const canShopRefund = isSellerOfOrder(me, order) && order.status === OrderState.returning
      const canBuyerRefund = order.user_id === me.id && isTakeawayOrErrand(order) && isWaitingForRider(order)
      if (!canShopRefund && !canBuyerRefund) return refuse(statusChangedMessage)

      order.status = OrderState.refunded
      refundOrder(order.id)
      if (order.user_id === me.id) {
        sendOrderNotification(order, 'shop', '外卖取消了，不用做')
      } else if (Number(order.takefood_status) < DeliveryState.arrived) {
        sendOrderNotification(order, 'rider', '这一单退款了，不用送')
      }
      return ok(null, '退款成功')
    }),
  },
}
