import { renderSVG } from 'uqr'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { orderCentreKinds, OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { storeDataUrl } from '../../files.ts'
import { hoursAgo, nextId, nowInSeconds } from '../../tables.ts'
import { beefOrderKind, isBeefOrder, jlbSchoolFeeKind, pay, registerOrderKind, refundOrder } from '../../pay.ts'
import { notify } from '../../data/notices.ts'
import { decideReturnRequest, findOrderById, orders, getOrdersSoldBy, type Order } from '../../data/orders.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { addCouponToOrder, addSoldCouponToOrder } from '../../data/valueBuy.ts'
import type { Person } from '../../data/people.ts'
import { ridesFor } from '../merchants/takeaway.ts'

const mine = (id: unknown, me: Person) => {
  const order = findOrderById(id)
  return order?.user_id === me.id ? order : undefined
}

/** A shop reads what it has sold. */
const sold = (id: unknown, me: Person) =>
  getOrdersSoldBy(findShopByOwner(me.id)).find((order) => order.id === Number(id))

/** An order that was placed before, by its number or its id. */
const placed = ({ out_trade_no, order_id }: Fields, me: Person) =>
  orders.find(
    (order) =>
      order.user_id === me.id && (out_trade_no ? order.order_number === out_trade_no : order.id === Number(order_id)),
  )

const placedOrder = 0
registerOrderKind(placedOrder, {
  price(fields, me) {
    const order = placed(fields, me)
    return order?.status === OrderState.unpaid ? toCents(order.order_price) : '订单不用付款'
  },
  paid(fields, me) {
    const order = placed(fields, me)!
    Object.assign(order, { status: OrderState.paid, update_time: formatTime(nowInSeconds()) })
    return order.id
  },
})

const payOrder = requireLogin((fields, { me }) => {
  // An order that was placed before keeps its price, whatever kind it is of. Once paid, the same request is no new one.
  const unnamed = isBeefOrder(fields) ? beefOrderKind : fields.jlb ? jlbSchoolFeeKind : placedOrder
  const named = Number(fields.order_type ?? unnamed)
  const kind = placed(fields, me) ? placedOrder : named
  return pay(me, kind, fields, fields.pay_password ?? fields.password)
})

const isGoods = ({ order_type }: Order) => [OrderKind.goods, OrderKind.express].includes(order_type)
/** Nobody looks for what was cancelled. */
const isListed = ({ order_type, status }: Order) =>
  status !== OrderState.cancelled && orderCentreKinds.includes(order_type)

/** The other one learns what was done, or that it is his turn. */
function tellStep(order: Order, status: OrderState) {
  const { id, user_id: buyer, create_time, merchant_message_id: shop } = order
  const seller = findShopById((shop || {}).id)?.user_id
  const [bought, sold] = [
    `/pages/my/order/order_detail?id=${id}`,
    `/pages/appmerchant/index/order/Order-details?id=${id}`,
  ]
  const back = `/pages/my/order/refund_goods?order_id=${id}`
  const fetched = String(order.address_data).includes('到店自取')
  // No page of the buyer's shows carrier and number.
  const parcel = String(order.logistics_data ?? '').trim()
  const onItsWay = parcel ? `商家发货了：${parcel}` : '商家发货了'
  if (status === OrderState.sent) notify(buyer, fetched ? '东西备好了，可以去取' : onItsWay, bought)
  if (status === OrderState.received) notify(seller, '买家收到货了，货款到账', sold)
  if (status === OrderState.received && isGoods(order) && !fetched)
    notify(buyer, isToday(create_time) ? '不合适？明天起能退货' : '不合适？七天内能退货', back)
  if (status === OrderState.returning) notify(seller, '有人想退货，等你答复', sold)
  if (status === OrderState.refused) notify(buyer, '商家没有同意退货，可以再说说理由', back)
}
/** The payment service takes nothing back on the same day. */
const isToday = (time: string) => time.startsWith(formatTime(nowInSeconds(), 'YYYY-MM-DD'))

const minute = 60
/** Nobody in town runs the platform's own shop, and some others: these send goods, and take them back, by themselves. */
export function serveAlone() {
  for (const order of orders) {
    const { order_type, status, merchant_message_id: shop, update_time, asked } = order
    const goods = [OrderKind.goods, OrderKind.mall, OrderKind.express].includes(order_type)
    if (!goods || findShopById((shop || {}).id)?.user_id) continue
    const since = status === OrderState.returning ? Number(asked) : new Date(String(update_time)).getTime() / 1000
    // What stood there from the beginning goes on waiting.
    if (!(since > hoursAgo(0) - minute && nowInSeconds() - since > 2 * minute)) continue
    if (status === OrderState.paid) {
      order.status = OrderState.sent
      tellStep(order, OrderState.sent)
    } else if (status === OrderState.returning) {
      order.status = OrderState.refunded
      refundOrder(order.id)
    }
  }
}

/** Steps that the buyer takes, from one state of an order to the next; the others are the merchant's. */
const buyerSteps: Partial<Record<OrderState, OrderState[]>> = {
  [OrderState.received]: [OrderState.sent],
  [OrderState.done]: [OrderState.received],
  [OrderState.returning]: [OrderState.paid, OrderState.sent, OrderState.received, OrderState.refused],
  [OrderState.cancelled]: [OrderState.unpaid],
}
const sellerSteps: Partial<Record<OrderState, OrderState[]>> = {
  [OrderState.sent]: [OrderState.paid],
  [OrderState.done]: [OrderState.paid],
  [OrderState.refunded]: [OrderState.paid, OrderState.returning],
  [OrderState.refused]: [OrderState.returning],
}

/** Merchants send soon after the order. */
const sentAt = ({ create_time }: { create_time: string }) =>
  Math.floor(new Date(create_time).getTime() / 1000) + 2 * minute

/** What has become of a parcel, the latest first. */
const trace = (since: number) =>
  [
    { time: since + 5 * 3600, message: '【青禾县】快递员老周正在派送，电话 138****0007' },
    { time: since + 3 * 3600, message: '【青禾县】已到达青禾县营业点' },
    { time: since + 3600, message: '【重庆市】已离开重庆转运中心' },
    { time: since, message: '【重庆市】商家已发货' },
  ].filter(({ time }) => time <= nowInSeconds())

export const orderArea: Area = {
  byPath: {
    '/api/order/code': ({ text }) =>
      new Response(renderSVG(String(text ?? ''), { border: 1 }), { headers: { 'content-type': 'image/svg+xml' } }),
  },
  door: {
    sfWuliu: requireLogin(({ detail_id }, { me }) => {
      const order = orders.find(
        ({ user_id, orderDetails }) =>
          user_id === me.id &&
          (orderDetails as { id: number; wuliu_num: string }[]).some(
            ({ id, wuliu_num }) => id === Number(detail_id) && wuliu_num,
          ),
      )
      if (!order) return ok({ wuliu_arr: [] })
      const routes = trace(sentAt(order)).map(({ time, message }) => ({
        acceptTime: formatTime(time),
        remark: message,
      }))
      return ok({ wuliu_arr: [{ routes }] })
    }),
  },
  third_goods: {
    handleGetExpress: requireLogin(({ sku, orderSn }, { me }) => {
      const order = orders.find((one) => one.order_number === orderSn && one.user_id === me.id)
      // Only what has been sent has a waybill.
      if (!order || order.status < OrderState.sent || !String(order.school_data).includes(`"${sku}"`))
        return ok({ data: {} })
      return ok({
        data: { info: { name: '中通快递', no: `ZT${order.id}${String(sku).slice(-4)}` }, list: trace(sentAt(order)) },
      })
    }),
  },
  user: {
    getOrderList: requireLogin((fields, { me }) => {
      const { page, status, order_type } = fields
      // Takeaways and errands have lists of their own, for customers and shops.
      if (order_type) return ridesFor(fields, me)
      serveAlone()
      // The filter "to be sent" has the number 1.
      const wanted = Number(status) === 1 ? [OrderState.unpaid, OrderState.paid] : [Number(status)]
      const own = orders.filter(
        (order) => order.user_id === me.id && isListed(order) && (!Number(status) || wanted.includes(order.status)),
      )
      return ok(paginate(own, page, 15).map(addCouponToOrder))
    }),
    getOrderDetail: requireLogin(({ id }, { me }) => {
      serveAlone()
      const [own, others] = [mine(id, me), sold(id, me)]
      if (own) return ok([addCouponToOrder(own)])
      return others ? ok([addSoldCouponToOrder(others)]) : refuse('没有找到订单')
    }),
    AddOrderDiscuss: requireLogin((fields, { me }) => {
      const { order_id, merchant_message_id, discuss_star, discuss_content } = fields
      if (order_id && mine(order_id, me)?.status !== OrderState.received) return refuse('这个订单不能评价')
      if (!(Number(discuss_star) >= 1 && Number(discuss_star) <= 5) || !discuss_content) return refuse('请写下评价')
      reviews.unshift({
        id: nextId(reviews),
        user_id: me.id,
        order_id: Number(order_id) || 0,
        merchant_message_id: Number(merchant_message_id) || 0,
        good_id: 0,
        discuss_star: Number(discuss_star),
        discuss_content: String(discuss_content),
        create_time: formatTime(nowInSeconds()),
      })
      return ok(null, '评价成功')
    }),
    GetUserOrderDiscussList: requireLogin(({ page }, { me }) => {
      const mine = reviews.filter(({ user_id }) => user_id === me.id)
      return ok(
        paginate(mine, page, 15).map((one) => {
          const shop = findShopById(one.merchant_message_id)
          return { ...one, merchant: shop ? { id: shop.id, shop_name: shop.shop_name } : null }
        }),
      )
    }),
    OrderDiscussNum: requireLogin((_fields, { me }) => ok(reviews.filter(({ user_id }) => user_id === me.id).length)),
  },
  merchant: {
    OrderEditor: requireLogin((fields, { me }) => {
      const status = Number(fields.status) as OrderState
      const [bought, asSeller] = [mine(fields.id, me), sold(fields.id, me)]
      const order = bought ?? asSeller
      if (!order) return refuse('没有找到订单')
      // Who buys at his own shop is both.
      const sells = Boolean(asSeller && sellerSteps[status]?.includes(order.status))
      if (!sells && !(bought && buyerSteps[status]?.includes(order.status))) return refuse('订单状态已经变了，请刷新')
      if (status === OrderState.returning) {
        // In the words of the payment service.
        if (isToday(order.create_time)) return refuse('客户后台通知地址错误')
        const img = fields.refund_img ? storeDataUrl(fields.refund_img, 'returns') : ''
        order.refund_i = JSON.stringify({ status: 1, reason: fields.reason, img })
        Object.assign(order, { asked: nowInSeconds(), unsent: order.status === OrderState.paid })
      }
      if (status === OrderState.refused && !decideReturnRequest(order, 3)) return refuse('这次退货已经处理过了')
      if (fields.logistics_data !== undefined) order.logistics_data = fields.logistics_data
      // What hasn't been sent yet still will be.
      order.status = status === OrderState.refused && order.unsent ? OrderState.paid : status
      if (order.status === OrderState.refunded) refundOrder(order.id)
      // What the city keeps in supply is done once it is sent.
      tellStep(order, sells && status === OrderState.done ? OrderState.sent : status)
      return ok()
    }),
  },
  payment: {
    doPay: payOrder,
    CZ_doPay: payOrder,
    getPayOpenid: ({ code }) => (code ? ok({ openid: `wx-${String(code)}` }) : refuse('没有收到微信授权')),
  },
}
