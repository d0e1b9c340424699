import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { TakeawayRecord } from '../../../src/areas/merchants/takeaway/takeawayOrder.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { DeliveryState } from '../../../src/records/deliveryState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds, table } from '../../tables.ts'
import { registerOrderKind, refundOrder } from '../../pay.ts'
import { getBannerPath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'
import { creditUserBalance } from '../../data/credits.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import { notifyUser } from '../../data/notices.ts'
import { addOrder, findOrderById, orders, createRiderFields, type Order } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { updateCartAndStock, getPricedOrderOrError, parseRequestedProducts } from './orders.ts'

const isDeliveryOrder = ({ order_type }: Order) => order_type === OrderKind.takeaway || order_type === OrderKind.errand
const getDeliveryOrders = () => orders.filter(isDeliveryOrder)

/** The users who work as riders. `status` is 1 on duty and 2 off duty. */
const riders = table('riders', () => [{ user_id: 104, status: 2, lat: 29.5487, lng: 106.5566 }])
const findRider = (me: Person) => riders.find(({ user_id }) => user_id === me.id)
const isDeliveredByUser = (order: Order, me: Person) => order.rider_id === me.id

/** Returns the ID of the shop that sold an order, or 0 for an errand. */
const getSellerId = ({ merchant_message_id: shop }: Order) => (shop ? Number(shop.id) : 0)

function isSoldByUser(order: Order, me: Person) {
  const sellerId = getSellerId(order)
  return Boolean(sellerId) && findShopByOwner(me.id)?.id === sellerId
}

// ---- Prices ----

/** Returns the delivery fee. The first two kilometres cost three yuan, and each further kilometre costs one yuan. */
function getDeliveryFeeInCents(metres: number) {
  const furtherKilometres = Math.max(0, Math.ceil(metres / 1000) - 2)
  return 300 + 100 * furtherKilometres
}

/** Assumed distance to an address without coordinates, such as a region that the buyer has chosen from a list. */
const assumedDistanceInMetres = 3000

/** Returns the fee for a delivery to one of the buyer's addresses in cents, or an error message. */
function getDeliveryFeeOrError(
  start: { lat?: string | number; lng?: string | number } | undefined,
  addressId: unknown,
  buyer: Person,
) {
  const address = findAddress(buyer.id, addressId)
  if (!address) return '请选择配送地址'
  if (!Number(start?.lat)) return '没有找到这个地方'
  return getDeliveryFeeInCents(address.lat ? getDistanceInMetres(start!, address) : assumedDistanceInMetres)
}

/** Returns the rider's fee for an errand in cents, or an error message. */
function getErrandFeeOrError({ lat, lng, weight, address_id }: Fields, buyer: Person) {
  const deliveryFee = getDeliveryFeeOrError({ lat, lng }, address_id, buyer)
  const kilograms = Number(weight)
  if (!(kilograms >= 6 && kilograms <= 20)) return '请选择商品重量'
  if (typeof deliveryFee === 'string') return deliveryFee
  const errandSurcharge = 200
  const weightSurcharge = 100 * (kilograms - 6)
  return deliveryFee + errandSurcharge + weightSurcharge
}

/** Returns the total and the fees of a takeaway in cents, or an error message. */
function getTakeawayPricesOrError(fields: Fields, buyer: Person) {
  const shop = findShopById(fields.shop_id)
  const lines = parseRequestedProducts(fields.goods_message)
  const products = getPricedOrderOrError(lines, fields.shop_id, buyer)
  const deliveryFee = getDeliveryFeeOrError(shop, fields.address_id, buyer)
  if (typeof products === 'string') return products
  if (typeof deliveryFee === 'string') return deliveryFee

  const itemCount = lines.reduce((sum, { num }) => sum + Number(num), 0)
  const packagingFee = shop?.takefood_bz === '0.00' ? 0 : 200 * itemCount
  return { packagingFee, deliveryFee, lines: products.lines, total: products.totalInCents + packagingFee + deliveryFee }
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
    updateCartAndStock(lines, me)
    return addOrder(me.id, {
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
  },
})
registerOrderKind(OrderKind.errand, {
  getPriceOrError(fields, me) {
    // An errand order has the same fields as a fee request, but under different names.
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

// ---- Orders as customers, shops and riders see them ----

/** Adds the shop and the delivery address to an order. */
function toTakeawayRecord(order: Order): TakeawayRecord {
  const shop = findShopById(getSellerId(order))
  const { orderDetails, ...record } = order as TakeawayRecord
  return {
    ...record,
    merchant_name: shop?.merchant_name,
    merchant_address: shop?.merchant_address,
    merchant_phone: shop?.merchant_phone,
    user_address: order.address_data ? JSON.parse(String(order.address_data)) : null,
    order_details: orderDetails,
  }
}

/**
 * Returns a reply with one page of the user's takeaways and errands. If the request contains the ID of the user's shop,
 * returns the orders that the shop has received instead.
 */
export function getTakeawayOrders(fields: Fields, me: Person) {
  const { page, order_type, takefood_status, merchant_message_id: shopId } = fields
  if (shopId && findShopByOwner(me.id)?.id !== Number(shopId)) return refuse('这不是你的店')
  const orderTypes = String(order_type).split(',').map(Number)
  const matchingOrders = getDeliveryOrders()
    .filter((order) => (shopId ? isSoldByUser(order, me) : order.user_id === me.id))
    .filter((order) => orderTypes.includes(order.order_type))
    .filter((order) => !takefood_status || order.takefood_status === Number(takefood_status))
  return ok(paginate(matchingOrders, page, 15))
}

const isWaitingForRider = (order: Order) =>
  order.status === OrderState.paid && order.takefood_status === DeliveryState.waiting

/** Error message for an action that no longer fits the order's status. */
const statusChangedMessage = '订单状态已经变了，请刷新'

/** Who receives a notification. Both `kitchen` and `shop` notify the shop, but they open different pages. */
type Recipient = 'buyer' | 'kitchen' | 'shop' | 'rider'

/** The page that each recipient's notifications open. */
const notificationPages: Record<Recipient, string> = {
  buyer: '/pages/wmall/my/order_detail/order_deteail',
  // On this page, the shop reports that the food is ready.
  kitchen: '/pages/wmall/shopper/list/list',
  shop: '/pages/wmall/shopper/order_detail/order_detail',
  rider: '/pages/wmall/wmaller/order_detail/order_detail',
}

function sendOrderNotification(order: Order, recipient: Recipient, title: string) {
  const sellerUserId = findShopById(getSellerId(order))?.user_id
  const userIds = { buyer: order.user_id, shop: sellerUserId, kitchen: sellerUserId, rider: Number(order.rider_id) }
  notifyUser(userIds[recipient], title, `${notificationPages[recipient]}?id=${order.id}`)
}

/** Notifications that are sent when an order reaches a new delivery status. */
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

/** Updates an order's delivery status. Returns an error reply if the current status isn't the expected one. */
function changeDeliveryStatus(order: Order, expectedStatus: DeliveryState, newStatus: DeliveryState) {
  if (order.status !== OrderState.paid || order.takefood_status !== expectedStatus) return refuse(statusChangedMessage)
  Object.assign(order, { takefood_status: newStatus, update_time: formatTime(nowInSeconds()) })
  for (const [recipient, title] of statusNotifications[newStatus] ?? []) sendOrderNotification(order, recipient, title)
  return ok()
}

/** Returns a rider's earnings from the given orders in yuan. */
function sumDeliveryFees(deliveredOrders: Order[]) {
  const cents = deliveredOrders.reduce((sum, { takefood_ps }) => sum + toCents(takefood_ps as string), 0)
  return toYuan(cents)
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
      const canSeeOrder = order && (order.user_id === me.id || isSoldByUser(order, me) || findRider(me))
      if (!canSeeOrder || !isDeliveryOrder(order)) return refuse('没有找到订单')
      return ok(toTakeawayRecord(order))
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
      if (!order || !isSoldByUser(order, me)) return refuse('没有找到订单')
      const isFoodReady = Number(status) === DeliveryState.ready
      if (isFoodReady) return changeDeliveryStatus(order, DeliveryState.taken, DeliveryState.ready)

      // Any other status means that the shop refuses a refund.
      if (order.status !== OrderState.returning) return refuse(statusChangedMessage)
      order.status = Number(order.before_refund ?? OrderState.paid) as OrderState
      sendOrderNotification(order, 'buyer', '商家没有同意退款')
      return ok(null, '已拒绝退款')
    }),
    getRiderInfo: requireLogin((_fields, { me }) => {
      const rider = findRider(me)
      if (!rider) return refuse('你还不是骑手')
      const ridersOrders = getDeliveryOrders().filter((order) => isDeliveredByUser(order, me))
      const currentOrder = ridersOrders.find(
        ({ status, takefood_status }) => status === OrderState.paid && Number(takefood_status) < DeliveryState.arrived,
      )
      const shop = currentOrder && findShopById(getSellerId(currentOrder))

      const deliveredOrders = ridersOrders.filter(({ takefood_status }) => takefood_status === DeliveryState.arrived)
      const today = formatTime(nowInSeconds(), 'YYYY-MM-DD')
      const thisMonth = formatTime(nowInSeconds(), 'YYYY-MM')
      const todaysOrders = deliveredOrders.filter(({ update_time }) => String(update_time).startsWith(today))
      const thisMonthsOrders = deliveredOrders.filter(({ update_time }) => String(update_time).startsWith(thisMonth))
      return ok({
        user: { status: rider.status },
        now_order: currentOrder && {
          ...toTakeawayRecord(currentOrder),
          merchant_distance: shop ? (getDistanceInMetres(shop, rider) / 1000).toFixed(1) : '',
        },
        today_order_money: sumDeliveryFees(todaysOrders),
        today_order_count: todaysOrders.length,
        month_order_money: sumDeliveryFees(thisMonthsOrders),
        month_order_count: thisMonthsOrders.length,
      })
    }),
    getRiderOrderList: requireLogin(({ type }, { me }) => {
      if (!findRider(me)) return refuse('你还不是骑手')
      const wantsOwnOrders = Number(type) === 2
      const visibleOrders = getDeliveryOrders().filter((order) =>
        wantsOwnOrders
          ? isDeliveredByUser(order, me) && order.status !== OrderState.refunded
          : isWaitingForRider(order),
      )
      return ok(visibleOrders.map(toTakeawayRecord))
    }),
    RiderStatus: requireLogin(({ status }, { me }) => {
      const rider = findRider(me)
      if (!rider) return refuse('你还不是骑手')
      rider.status = Number(status)
      return ok()
    }),
    loop: requireLogin(({ lat, lng }, { me }) => {
      Object.assign(findRider(me) ?? {}, { lat, lng })
      return ok()
    }),
    doRiderGetOrder: requireLogin(({ order_id }, { me }) => {
      const order = findOrderById(order_id)
      if (findRider(me)?.status !== 1) return refuse('先打开抢单开关')
      if (!order || !isDeliveryOrder(order) || !isWaitingForRider(order)) return refuse('这一单已经被抢了')
      Object.assign(order, createRiderFields(me, nowInSeconds()))
      return changeDeliveryStatus(order, DeliveryState.waiting, DeliveryState.taken)
    }),
    doRiderEditStatus: requireLogin(({ order_id, status }, { me }) => {
      const order = findOrderById(order_id)
      if (!order || !isDeliveredByUser(order, me)) return refuse('没有找到订单')
      if (Number(status) !== DeliveryState.arrived) {
        const readyForPickup = order.order_type === OrderKind.errand ? DeliveryState.taken : DeliveryState.ready
        return changeDeliveryStatus(order, readyForPickup, DeliveryState.onItsWay)
      }

      const reply = changeDeliveryStatus(order, DeliveryState.onItsWay, DeliveryState.arrived)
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
      if (!order || !(order.user_id === me.id || isSoldByUser(order, me))) return refuse('没有找到订单')
      // Buyers can cancel an order without asking the shop until a rider accepts it. The shop can only agree to a
      // refund that the buyer has requested.
      const canRefund = isSoldByUser(order, me)
        ? order.status === OrderState.returning
        : isDeliveryOrder(order) && isWaitingForRider(order)
      if (!canRefund) return refuse(statusChangedMessage)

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
