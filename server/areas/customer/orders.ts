import { renderSVG } from 'uqr'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { orderCentreKinds, OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { notifyUser } from '../../data/notices.ts'
import {
  decideReturnRequest,
  findOrderById,
  orders,
  getOrdersSoldBy,
  ReturnStatus,
  type Order,
} from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { toOrderWithCoupon, toSoldOrderWithCoupon } from '../../data/valueBuy.ts'
import { storePictureFromDataUrl } from '../../files.ts'
import {
  beefOrderKind,
  isBeefOrderPayment,
  jlbSchoolFeeKind,
  startPayment,
  registerOrderKind,
  refundOrder,
} from '../../pay.ts'
import { hoursAgo, nextId, nowInSeconds } from '../../tables.ts'
import { getTakeawayOrders } from '../merchants/takeaway.ts'

/** Returns the order with this ID if the buyer has placed it, otherwise undefined. */
function findOrderOfBuyer(id: unknown, buyer: Person) {
  const order = findOrderById(id)
  return order?.user_id === buyer.id ? order : undefined
}

/** Returns the order with this ID if the merchant's shop has received it, otherwise undefined. */
const findOrderOfMerchant = (id: unknown, merchant: Person) =>
  getOrdersSoldBy(findShopByOwner(merchant.id)).find((order) => order.id === Number(id))

/** Finds the order that the buyer wants to pay for. The request contains either the order number or the order ID. */
const findOrderToPay = ({ out_trade_no, order_id }: Fields, buyer: Person) =>
  orders.find((order) => {
    if (order.user_id !== buyer.id) return false
    return out_trade_no ? order.order_number === out_trade_no : order.id === Number(order_id)
  })

/** Order kind for paying an existing order. No order has the `order_type` 0, so the number is free for this purpose. */
const existingOrderKind = 0
registerOrderKind(existingOrderKind, {
  getPriceOrError(fields, me) {
    const order = findOrderToPay(fields, me)
    return order?.status === OrderState.unpaid ? toCents(order.order_price) : '订单不用付款'
  },
  onPaid(fields, me) {
    const order = findOrderToPay(fields, me)!
    Object.assign(order, { status: OrderState.paid, update_time: formatTime(nowInSeconds()) })
    return order.id
  },
})

/** Determines the order kind for a payment request without `order_type`, based on the fields that it contains. */
function inferOrderKind(fields: Fields) {
  if (isBeefOrderPayment(fields)) return beefOrderKind
  // Only tuition fees for the school with its own payment API contain `jlb`.
  const isJlbSchoolFee = Boolean(fields.jlb)
  return isJlbSchoolFee ? jlbSchoolFeeKind : existingOrderKind
}

const payOrder = requireLogin((fields, { me }) => {
  // Ignore the request's `order_type` if the order already exists. Otherwise, the payment would create a second order.
  const isExistingOrder = Boolean(findOrderToPay(fields, me))
  const requestedKind = Number(fields.order_type ?? inferOrderKind(fields))
  const kind = isExistingOrder ? existingOrderKind : requestedKind
  return startPayment(me, kind, fields, fields.pay_password ?? fields.password)
})

const isShopProductOrder = ({ order_type }: Order) => [OrderKind.goods, OrderKind.express].includes(order_type)
/** Returns whether an order appears in the buyer's order centre, which hides cancelled orders. */
const isShownInOrderCentre = ({ order_type, status }: Order) =>
  status !== OrderState.cancelled && orderCentreKinds.includes(order_type)

/** Returns whether the buyer has to wait until tomorrow. Orders can't be returned on the day they were placed. */
function isTooEarlyForReturn({ create_time }: Order) {
  const today = formatTime(nowInSeconds(), 'YYYY-MM-DD')
  return create_time.startsWith(today)
}

/** Notifies the buyer if the seller has changed the order's status, and the seller if the buyer has changed it. */
function notifyAboutOrderStatus(order: Order, newStatus: OrderState) {
  const { id, user_id: buyerId, merchant_message_id: shop } = order
  const sellerId = findShopById((shop || {}).id)?.user_id
  const buyerPage = `/pages/my/order/order_detail?id=${id}`
  const sellerPage = `/pages/appmerchant/index/order/Order-details?id=${id}`
  const returnPage = `/pages/my/order/refund_goods?order_id=${id}`
  const isPickup = String(order.address_data).includes('到店自取')

  if (newStatus === OrderState.sent) {
    // Include the carrier and the waybill number, so that the buyer doesn't have to open the order.
    const parcel = String(order.logistics_data ?? '').trim()
    const shippedMessage = parcel ? `商家发货了：${parcel}` : '商家发货了'
    notifyUser(buyerId, isPickup ? '东西备好了，可以去取' : shippedMessage, buyerPage)
  }
  if (newStatus === OrderState.received) {
    notifyUser(sellerId, '买家收到货了，货款到账', sellerPage)
    const returnMessage = isTooEarlyForReturn(order) ? '不合适？明天起能退货' : '不合适？七天内能退货'
    if (isShopProductOrder(order) && !isPickup) notifyUser(buyerId, returnMessage, returnPage)
  }
  if (newStatus === OrderState.returning) notifyUser(sellerId, '有人想退货，等你答复', sellerPage)
  if (newStatus === OrderState.refused) notifyUser(buyerId, '商家没有同意退货，可以再说说理由', returnPage)
}

const minute = 60
const hour = 60 * minute
/** Simulated time that a shop without an owner takes to ship an order or to accept a return, in seconds. */
const unattendedShopDelay = 2 * minute
/** Simulates the staff of shops without an owner, such as the platform's own shop: ships orders and accepts returns. */
export function processUnattendedOrders() {
  for (const order of orders) {
    const { order_type, status, merchant_message_id: shop, update_time, returnRequestedAt } = order
    const canBeShipped = [OrderKind.goods, OrderKind.mall, OrderKind.express].includes(order_type)
    const hasOwner = Boolean(findShopById((shop || {}).id)?.user_id)
    if (!canBeShipped || hasOwner) continue

    const changedAt =
      status === OrderState.returning ? Number(returnRequestedAt) : new Date(String(update_time)).getTime() / 1000
    // Sample orders keep their status until a user changes it.
    const hasChangedSinceStart = changedAt > hoursAgo(0) - minute
    const isDue = nowInSeconds() - changedAt > unattendedShopDelay
    if (!hasChangedSinceStart || !isDue) continue

    if (status === OrderState.paid) {
      order.status = OrderState.sent
      notifyAboutOrderStatus(order, OrderState.sent)
    } else if (status === OrderState.returning) {
      order.status = OrderState.refunded
      refundOrder(order.id)
    }
  }
}

/** Status changes that a buyer can make. Each new status is listed with the current statuses that allow the change. */
const buyerStatusChanges: Partial<Record<OrderState, OrderState[]>> = {
  [OrderState.received]: [OrderState.sent],
  [OrderState.done]: [OrderState.received],
  [OrderState.returning]: [OrderState.paid, OrderState.sent, OrderState.received, OrderState.refused],
  [OrderState.cancelled]: [OrderState.unpaid],
}
/** Status changes that a seller can make. Each new status is listed with the current statuses that allow the change. */
const sellerStatusChanges: Partial<Record<OrderState, OrderState[]>> = {
  [OrderState.sent]: [OrderState.paid],
  [OrderState.done]: [OrderState.paid],
  [OrderState.refunded]: [OrderState.paid, OrderState.returning],
  [OrderState.refused]: [OrderState.returning],
}

/** Creates sample tracking entries for a parcel, newest first. More entries appear as time passes. */
function createSampleTrackingHistory({ create_time }: Order) {
  const orderedAt = Math.floor(new Date(create_time).getTime() / 1000)
  // The local server doesn't store when an order was shipped, so assume the usual delay.
  const shippedAt = orderedAt + unattendedShopDelay
  const history = [
    { time: shippedAt + 5 * hour, message: '【青禾县】快递员老周正在派送，电话 138****0007' },
    { time: shippedAt + 3 * hour, message: '【青禾县】已到达青禾县营业点' },
    { time: shippedAt + hour, message: '【重庆市】已离开重庆转运中心' },
    { time: shippedAt, message: '【重庆市】商家已发货' },
  ]
  return history.filter(({ time }) => time <= nowInSeconds())
}

export const orderArea: Area = {
  byPath: {
    '/api/order/code': ({ text }) =>
      new Response(renderSVG(String(text ?? ''), { border: 1 }), { headers: { 'content-type': 'image/svg+xml' } }),
  },
  door: {
    sfWuliu: requireLogin(({ detail_id }, { me }) => {
      const order = orders.find(({ user_id, orderDetails }) => {
        const lines = orderDetails as { id: number; wuliu_num: string }[]
        return user_id === me.id && lines.some(({ id, wuliu_num }) => id === Number(detail_id) && wuliu_num)
      })
      if (!order) return ok({ wuliu_arr: [] })
      const routes = createSampleTrackingHistory(order).map(({ time, message }) => ({
        acceptTime: formatTime(time),
        remark: message,
      }))
      return ok({ wuliu_arr: [{ routes }] })
    }),
  },
  third_goods: {
    handleGetExpress: requireLogin(({ sku, orderSn }, { me }) => {
      const order = orders.find((row) => row.order_number === orderSn && row.user_id === me.id)
      if (!order) return ok({ data: {} })
      const isShipped = order.status >= OrderState.sent
      const hasProduct = String(order.school_data).includes(`"${sku}"`)
      if (!isShipped || !hasProduct) return ok({ data: {} })
      const waybillNumber = `ZT${order.id}${String(sku).slice(-4)}`
      return ok({ data: { info: { name: '中通快递', no: waybillNumber }, list: createSampleTrackingHistory(order) } })
    }),
  },
  user: {
    getOrderList: requireLogin((fields, { me }) => {
      const { page, status, order_type } = fields
      // Requests with an `order_type` come from the pages for takeaways and errands, not from the order centre.
      if (order_type) return getTakeawayOrders(fields, me)
      processUnattendedOrders()
      const ownOrders = orders.filter((order) => order.user_id === me.id && isShownInOrderCentre(order))
      const tab = Number(status)
      const toBeShippedTab = 1
      const visibleStatuses = tab === toBeShippedTab ? [OrderState.unpaid, OrderState.paid] : [tab]
      const filteredOrders = tab ? ownOrders.filter((order) => visibleStatuses.includes(order.status)) : ownOrders
      return ok(paginate(filteredOrders, page, 15).map(toOrderWithCoupon))
    }),
    getOrderDetail: requireLogin(({ id }, { me }) => {
      processUnattendedOrders()
      const boughtOrder = findOrderOfBuyer(id, me)
      if (boughtOrder) return ok([toOrderWithCoupon(boughtOrder)])
      const soldOrder = findOrderOfMerchant(id, me)
      return soldOrder ? ok([toSoldOrderWithCoupon(soldOrder)]) : refuse('没有找到订单')
    }),
    AddOrderDiscuss: requireLogin((fields, { me }) => {
      const { order_id, merchant_message_id, discuss_star, discuss_content } = fields
      if (order_id && findOrderOfBuyer(order_id, me)?.status !== OrderState.received) return refuse('这个订单不能评价')
      const stars = Number(discuss_star)
      const isValidRating = stars >= 1 && stars <= 5
      if (!isValidRating || !discuss_content) return refuse('请写下评价')
      reviews.unshift({
        id: nextId(),
        user_id: me.id,
        order_id: Number(order_id) || 0,
        merchant_message_id: Number(merchant_message_id) || 0,
        good_id: 0,
        discuss_star: stars,
        discuss_content: String(discuss_content),
        create_time: formatTime(nowInSeconds()),
      })
      return ok(null, '评价成功')
    }),
    GetUserOrderDiscussList: requireLogin(({ page }, { me }) => {
      const ownReviews = reviews.filter(({ user_id }) => user_id === me.id)
      return ok(
        paginate(ownReviews, page, 15).map((review) => {
          const shop = findShopById(review.merchant_message_id)
          return { ...review, merchant: shop ? { id: shop.id, shop_name: shop.shop_name } : null }
        }),
      )
    }),
    OrderDiscussNum: requireLogin((_fields, { me }) => ok(reviews.filter(({ user_id }) => user_id === me.id).length)),
  },
  merchant: {
    OrderEditor: requireLogin((fields, { me }) => {
      const newStatus = Number(fields.status) as OrderState
      const [boughtOrder, soldOrder] = [findOrderOfBuyer(fields.id, me), findOrderOfMerchant(fields.id, me)]
      const order = boughtOrder ?? soldOrder
      if (!order) return refuse('没有找到订单')
      // A merchant who buys from their own shop is both the buyer and the seller.
      const canSellerChange = Boolean(soldOrder && sellerStatusChanges[newStatus]?.includes(order.status))
      const canBuyerChange = Boolean(boughtOrder && buyerStatusChanges[newStatus]?.includes(order.status))
      if (!canSellerChange && !canBuyerChange) return refuse('订单状态已经变了，请刷新')
      if (newStatus === OrderState.returning) {
        // Return the same technical message as the real payment service. The app replaces the message with a clear one.
        if (isTooEarlyForReturn(order)) return refuse('客户后台通知地址错误')
        const img = fields.refund_img ? storePictureFromDataUrl(fields.refund_img, 'returns') : ''
        order.refund_i = JSON.stringify({ status: ReturnStatus.requested, reason: fields.reason, img })
        Object.assign(order, {
          returnRequestedAt: nowInSeconds(),
          mustStillBeShipped: order.status === OrderState.paid,
        })
      }
      const isRefused = newStatus === OrderState.refused
      if (isRefused && !decideReturnRequest(order, ReturnStatus.refused)) return refuse('这次退货已经处理过了')
      if (fields.logistics_data !== undefined) order.logistics_data = fields.logistics_data
      // If the shop refuses the return of an order that it hasn't shipped yet, it still has to ship the order.
      order.status = isRefused && order.mustStillBeShipped ? OrderState.paid : newStatus
      if (order.status === OrderState.refunded) refundOrder(order.id)
      // When a seller ships emergency supplies, the order is done immediately. Still tell the buyer about the shipment.
      const isShippedSupply = canSellerChange && newStatus === OrderState.done
      notifyAboutOrderStatus(order, isShippedSupply ? OrderState.sent : newStatus)
      return ok()
    }),
  },
  payment: {
    doPay: payOrder,
    CZ_doPay: payOrder,
    getPayOpenid: ({ code }) => (code ? ok({ openid: `wx-${String(code)}` }) : refuse('没有收到微信授权')),
  },
}
