import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { TakeawayRecord } from '../../../src/areas/merchants/takeaway/record.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { DeliveryState } from '../../../src/records/deliveryState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds, table } from '../../tables.ts'
import { registerOrderKind, refundOrder } from '../../pay.ts'
import { getBannerPath } from '../../pictures/paths.ts'
import { findAddress } from '../../data/addresses.ts'
import { credit } from '../../data/credits.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import { notify } from '../../data/notices.ts'
import { addOrder, findOrderById, orders, createRiderFields, type Order } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById, findShopByOwner } from '../../data/shops.ts'
import { handOver, count, linesOf } from './orders.ts'

const isRide = ({ order_type }: Order) => order_type === OrderKind.takeaway || order_type === OrderKind.errand
const rides = () => orders.filter(isRide)

/** Who brings things: 1 on duty, 2 off. */
const riders = table('riders', () => [{ user_id: 104, status: 2, lat: 29.5487, lng: 106.5566 }])
const riderOf = (me: Person) => riders.find(({ user_id }) => user_id === me.id)

const shopIdOf = ({ merchant_message_id: shop }: Order) => (shop ? Number(shop.id) : 0)
const sells = (me: Person, order: Order) => Boolean(shopIdOf(order)) && findShopByOwner(me.id)?.id === shopIdOf(order)

// ---- what it costs ----

/** Three yuan for two kilometres, then one for each. */
const rideCents = (metres: number) => 300 + 100 * Math.max(0, Math.ceil(metres / 1000) - 2)
/** Regions that were chosen from a list have no place on the map; they count as a bit out of town. */
const outOfTown = 3000

/** For the way to one of the buyer's addresses. */
function wayCents(from: { lat?: string | number; lng?: string | number } | undefined, addressId: unknown, me: Person) {
  const to = findAddress(me.id, addressId)
  if (!to) return '请选择配送地址'
  if (!Number(from?.lat)) return '没有找到这个地方'
  return rideCents(to.lat ? getDistanceInMetres(from!, to) : outOfTown)
}

function errandCents({ lat, lng, weight, address_id }: Fields, me: Person) {
  const way = wayCents({ lat, lng }, address_id, me)
  const kilos = Number(weight)
  if (!(kilos >= 6 && kilos <= 20)) return '请选择商品重量'
  return typeof way === 'string' ? way : way + 200 + 100 * (kilos - 6)
}
const errandOf = ({ takefood_to_lat: lat, takefood_to_lng: lng, takefood_weight: weight, address_id }: Fields) => ({
  lat,
  lng,
  weight,
  address_id,
})

/** Goods, packaging and the way, in cents; or what is wrong. */
function mealCents(fields: Fields, me: Person) {
  const shop = findShopById(fields.shop_id)
  const lines = linesOf(fields.goods_message)
  const goods = count(lines, fields.shop_id, me)
  const way = wayCents(shop, fields.address_id, me)
  if (typeof goods === 'string') return goods
  if (typeof way === 'string') return way
  const boxes = shop?.takefood_bz === '0.00' ? 0 : 200 * lines.reduce((units, { num }) => units + Number(num), 0)
  return { boxes, way, lines: goods.lines, sum: goods.sum + boxes + way }
}

registerOrderKind(OrderKind.takeaway, {
  price(fields, me) {
    if (!fields.canteen_time) return '请选择配送时间'
    const cost = mealCents(fields, me)
    return typeof cost === 'string' ? cost : cost.sum
  },
  paid(fields, me, cents) {
    const { shop_id, address_id, canteen_time, remarks = '' } = fields
    const { boxes, way, lines } = mealCents(fields, me) as Exclude<ReturnType<typeof mealCents>, string>
    handOver(lines, me)
    return addOrder(me.id, {
      order_type: OrderKind.takeaway,
      cents,
      lines,
      shopId: Number(shop_id),
      address_id,
      canteen_time,
      remarks,
      takefood_status: DeliveryState.waiting,
      takefood_bz: toYuan(boxes),
      takefood_ps: toYuan(way),
    })
  },
})
registerOrderKind(OrderKind.errand, {
  price: (fields, me) => errandCents(errandOf(fields), me),
  paid(fields, me, cents) {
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

// ---- who sees what ----

function seen(order: Order): TakeawayRecord {
  const shop = findShopById(shopIdOf(order))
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

/** One page of a customer's orders, or of a shop's. */
export function ridesFor({ page, order_type, takefood_status, merchant_message_id }: Fields, me: Person) {
  if (merchant_message_id && findShopByOwner(me.id)?.id !== Number(merchant_message_id)) return refuse('这不是你的店')
  const types = String(order_type).split(',').map(Number)
  const found = rides().filter(
    (order) =>
      types.includes(order.order_type) &&
      (merchant_message_id ? sells(me, order) : order.user_id === me.id) &&
      (!takefood_status || order.takefood_status === Number(takefood_status)),
  )
  return ok(paginate(found, page, 15))
}

const waits = (order: Order) => order.status === OrderState.paid && order.takefood_status === DeliveryState.waiting
const isHis = (order: Order, me: Person) => order.rider_id === me.id

const changed = '订单状态已经变了，请刷新'

const pages = {
  buyer: '/pages/wmall/my/order_detail/order_deteail',
  // Where the shop says that a meal is ready.
  kitchen: '/pages/wmall/shopper/list/list',
  shop: '/pages/wmall/shopper/order_detail/order_detail',
  rider: '/pages/wmall/wmaller/order_detail/order_detail',
}
/** Tells one of the three who have to do with an order. */
function tellParty(order: Order, party: keyof typeof pages, title: string) {
  const seller = findShopById(shopIdOf(order))?.user_id
  const people = { buyer: order.user_id, shop: seller, kitchen: seller, rider: Number(order.rider_id) }
  notify(people[party], title, `${pages[party]}?id=${order.id}`)
}
/** Who learns of each step: whose turn it is now, and who waits. */
const news: Partial<Record<DeliveryState, [keyof typeof pages, string][]>> = {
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

/** Moves an order on, if it stands where this step begins. */
function move(order: Order, from: DeliveryState, to: DeliveryState) {
  if (order.status !== OrderState.paid || order.takefood_status !== from) return refuse(changed)
  Object.assign(order, { takefood_status: to, update_time: formatTime(nowInSeconds()) })
  for (const [party, title] of news[to] ?? []) tellParty(order, party, title)
  return ok()
}

const sumOf = (own: Order[]) => toYuan(own.reduce((sum, { takefood_ps }) => sum + toCents(takefood_ps as string), 0))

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
      const cents = wayCents(findShopById(merchant_id), address_id, me)
      return typeof cents === 'string' ? refuse(cents) : ok(toYuan(cents))
    }),
    getMoney: requireLogin((fields, { me }) => {
      const cents = errandCents(fields, me)
      return typeof cents === 'string' ? refuse(cents) : ok(toYuan(cents))
    }),
    getOrderDetail: requireLogin(({ order_id }, { me }) => {
      const order = findOrderById(order_id)
      const may = order && isRide(order) && (order.user_id === me.id || sells(me, order) || riderOf(me))
      return may ? ok(seen(order)) : refuse('没有找到订单')
    }),
    refund: requireLogin(({ order_id, refund_remarks = '' }, { me }) => {
      const order = findOrderById(order_id)
      if (order?.user_id !== me.id || order.order_type !== OrderKind.takeaway) return refuse('没有找到订单')
      const { paid, sent, received, done } = OrderState
      if (![paid, sent, received, done].includes(order.status)) return refuse(changed)
      Object.assign(order, { status: OrderState.returning, refund_remarks, before_refund: order.status })
      tellParty(order, 'shop', '有人想退款，等你答复')
      return ok(null, '已提交，等商家处理')
    }),
    doShopEditStatus: requireLogin(({ order_id, status }, { me }) => {
      const order = findOrderById(order_id)
      if (!order || !sells(me, order)) return refuse('没有找到订单')
      if (Number(status) === DeliveryState.ready) return move(order, DeliveryState.taken, DeliveryState.ready)
      if (order.status !== OrderState.returning) return refuse(changed)
      order.status = Number(order.before_refund ?? OrderState.paid) as OrderState
      tellParty(order, 'buyer', '商家没有同意退款')
      return ok(null, '已拒绝退款')
    }),
    getRiderInfo: requireLogin((_fields, { me }) => {
      const rider = riderOf(me)
      if (!rider) return refuse('你还不是骑手')
      const own = rides().filter((order) => isHis(order, me))
      const current = own.find(
        ({ status, takefood_status }) => status === OrderState.paid && Number(takefood_status) < DeliveryState.arrived,
      )
      const shop = current && findShopById(shopIdOf(current))
      const done = (since: string) =>
        own.filter(
          ({ takefood_status, update_time }) =>
            takefood_status === DeliveryState.arrived && String(update_time).startsWith(since),
        )
      const [today, month] = [
        done(formatTime(nowInSeconds(), 'YYYY-MM-DD')),
        done(formatTime(nowInSeconds(), 'YYYY-MM')),
      ]
      return ok({
        user: { status: rider.status },
        now_order: current && {
          ...seen(current),
          merchant_distance: shop ? (getDistanceInMetres(shop, rider) / 1000).toFixed(1) : '',
        },
        today_order_money: sumOf(today),
        today_order_count: today.length,
        month_order_money: sumOf(month),
        month_order_count: month.length,
      })
    }),
    getRiderOrderList: requireLogin(({ type }, { me }) => {
      if (!riderOf(me)) return refuse('你还不是骑手')
      return ok(
        rides()
          .filter((order) =>
            Number(type) === 2 ? isHis(order, me) && order.status !== OrderState.refunded : waits(order),
          )
          .map(seen),
      )
    }),
    RiderStatus: requireLogin(({ status }, { me }) => {
      const rider = riderOf(me)
      if (!rider) return refuse('你还不是骑手')
      rider.status = Number(status)
      return ok()
    }),
    loop: requireLogin(({ lat, lng }, { me }) => {
      Object.assign(riderOf(me) ?? {}, { lat, lng })
      return ok()
    }),
    doRiderGetOrder: requireLogin(({ order_id }, { me }) => {
      const order = findOrderById(order_id)
      if (riderOf(me)?.status !== 1) return refuse('先打开抢单开关')
      if (!order || !isRide(order) || !waits(order)) return refuse('这一单已经被抢了')
      Object.assign(order, createRiderFields(me, nowInSeconds()))
      return move(order, DeliveryState.waiting, DeliveryState.taken)
    }),
    doRiderEditStatus: requireLogin(({ order_id, status }, { me }) => {
      const order = findOrderById(order_id)
      if (!order || !isHis(order, me)) return refuse('没有找到订单')
      const ready = order.order_type === OrderKind.errand ? DeliveryState.taken : DeliveryState.ready
      const reply =
        Number(status) === DeliveryState.arrived
          ? move(order, DeliveryState.onItsWay, DeliveryState.arrived)
          : move(order, ready, DeliveryState.onItsWay)
      // What has arrived can be rated, and its way is paid.
      if (reply.code === 1 && order.takefood_status === DeliveryState.arrived) {
        order.status = OrderState.received
        credit(me.id, '配送费', toCents(order.takefood_ps as string))
      }
      return reply
    }),
  },
  coupon: {
    refund: requireLogin(({ out_trade_no }, { me }) => {
      const order = orders.find(({ order_number }) => order_number === out_trade_no)
      if (!order || !(order.user_id === me.id || sells(me, order))) return refuse('没有找到订单')
      // A customer gets his money at once only as long as nobody has begun.
      if (sells(me, order) ? order.status !== OrderState.returning : !isRide(order) || !waits(order))
        return refuse(changed)
      order.status = OrderState.refunded
      refundOrder(order.id)
      if (order.user_id === me.id) tellParty(order, 'shop', '外卖取消了，不用做')
      else if (Number(order.takefood_status) < DeliveryState.arrived) tellParty(order, 'rider', '这一单退款了，不用送')
      return ok(null, '退款成功')
    }),
  },
}
