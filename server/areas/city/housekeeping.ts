import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { registerOrderKind, refundOrder } from '../../pay.ts'
import { findAddress } from '../../data/addresses.ts'
import { getDistanceInMetres } from '../../data/distance.ts'
import {
  cleanersId,
  hotClasses,
  nannyId,
  picturesOf,
  priceAt,
  serviceClasses,
  serviceHalls,
  serviceOrders,
  serviceReviews,
  services,
  workers,
} from '../../data/housekeeping.ts'
import { notify } from '../../data/notices.ts'
import type { Person } from '../../data/people.ts'
import { findShopById, findShopByOwner, shops } from '../../data/shops.ts'

type Service = (typeof services)[number]
type Booked = (typeof serviceOrders)[number]

const record = (one: Service) => ({
  id: one.id,
  good_name: one.name,
  swiper_img: picturesOf(one),
  min_price: Math.min(...one.sizes.map(([, price]) => price)),
})
/** Sizes are numbered after their service. */
const sizesOf = ({ id, sizes }: Service) =>
  sizes.map(([specs_name, price], at) => ({ id: id * 10 + at, specs_name, specs_price: String(price) }))
const ofClass = (id: unknown) => services.filter(({ kind }) => kind === Number(id)).map(record)

function offersOf(good: unknown, size: unknown) {
  const service = services.find(({ id }) => id === Number(good))
  const chosen = service && sizesOf(service).find(({ id }) => id === Number(size))
  if (!service || !chosen) return []
  const offers = [cleanersId, nannyId].map((id) => {
    const { merchant_name, merchant_address, merchant_phone, latitude, longitude, shop_sales_num } = findShopById(id)!
    return {
      merchant_id: id,
      merchant_name,
      merchant_address,
      merchant_phone,
      shop_sales_num,
      latitude: String(latitude),
      longitude: String(longitude),
      real_price: priceAt(id, service, Number(chosen.specs_price)).toFixed(2),
    }
  })
  return offers.toSorted((one, other) => Number(one.real_price) - Number(other.real_price))
}

const latest = (rows: Booked[]) =>
  rows.toSorted((one, other) => (other.create_time ?? '').localeCompare(one.create_time ?? ''))
const told = ({ user_id: _user, merchant_id: _merchant, service: _service, ...order }: Booked) => order
const ofBuyer = (id: unknown, me: Person) => serviceOrders.find((one) => one.id === Number(id) && one.user_id === me.id)
const ofFirm = (me: Person) => serviceOrders.filter(({ merchant_id }) => merchant_id === findShopByOwner(me.id)?.id)

const changed = '订单状态已经变了，请刷新'
/** One side moves an order on, if it still stands where that side saw it. */
function move(order: Booked | undefined, from: number[], to: number, words: string) {
  if (!order) return refuse('没有找到订单')
  if (!from.includes(order.status)) return refuse(changed)
  order.status = to
  return ok(null, words)
}

const tellDone = ({ user_id }: Booked) =>
  notify(user_id, '家政做完了，等你确认', '/pages/userModule/housekeeping/housekeepingOrder')

/** Nobody in town runs the second firm: it comes at the hour that was agreed, and pays back whoever asks for it. */
function serveAlone() {
  for (const order of serviceOrders.filter(({ merchant_id }) => !findShopById(merchant_id)?.user_id)) {
    if (order.status === 2 && new Date(order.time!).getTime() <= Date.now()) {
      order.status = 4
      tellDone(order)
    } else if (order.status === 7) {
      order.status = 8
      refundOrder(order.id)
    }
  }
}

const tellFirm = (order: Booked, title: string, tab: number) =>
  notify(findShopById(order.merchant_id)?.user_id, title, `/pages/userModule/housekeeping/serverOrder?type=${tab}`)

/** By its number, as the payment service knows it. */
export function payServiceBack(me: Person, number: unknown) {
  const order = ofFirm(me).find((one) => one.order_number === number)
  if (!order) return undefined
  if (order.status !== 7) return refuse(changed)
  // The payment service takes nothing back on the same day, and says it in these words.
  if (order.create_time?.startsWith(formatTime(nowInSeconds(), 'YYYY-MM-DD'))) return refuse('客户后台通知地址错误')
  refundOrder(order.id)
  return move(order, [7], 8, '退款成功')
}

const unpaid = (id: unknown, me: Person) => {
  const order = ofBuyer(id, me)
  return order?.status === 1 ? order : undefined
}
registerOrderKind(OrderKind.housekeeping, {
  price: ({ orderid }, me) => toCents(unpaid(orderid, me)?.price) || '订单不用付款',
  paid({ orderid }, me) {
    const order = unpaid(orderid, me)!
    order.status = 2
    tellFirm(order, '有人约了家政', 2)
    return order.id
  },
  shop: ({ orderid }) => serviceOrders.find(({ id }) => id === Number(orderid))?.merchant_id,
})

const buyerTabs = [[0, 1, 2, 3, 4, 5, 6, 7, 8], [1], [2, 3, 4], [5, 6], [7, 8]]
const firmTabs: Record<string, number[]> = { 2: [2, 3, 4], 5: [5, 6], 0: [0], 7: [7, 8] }

/** Help in the house: what firms offer, who has booked it, the district's register of workers, and the operator's halls. */
export const housekeepingArea: Area = {
  Nhome: {
    getClassify: () => ok(serviceClasses),
    getHotClassify: () => ok(serviceClasses.filter(({ id }) => hotClasses.includes(id))),
    getGoodsFormHotClassify: ({ cateId }) => ok(ofClass(cateId)),
    getGoodsFormClassify({ cateId }) {
      const one = serviceClasses.find(({ id }) => id === Number(cateId))
      return one ? ok([{ name: one.name, goods: ofClass(cateId) }]) : refuse('没有这类服务')
    },
    getGoods({ goodId }) {
      const one = services.find(({ id }) => id === Number(goodId))
      return one
        ? ok({ ...record(one), good_service_content: `<p>${one.text}</p>`, specs: sizesOf(one) })
        : refuse('这项服务已经下架')
    },
    getGoodsComment: ({ goodId, page }) =>
      ok(
        paginate(
          serviceReviews.filter(({ service }) => service === Number(goodId)).map(({ service: _, ...said }) => said),
          page,
        ),
      ),
    getMerchant: ({ goodId, goodSpecsId }) => ok(offersOf(goodId, goodSpecsId)),

    markOrder: requireLogin(({ goodId, specsId, merchantId, addressId, time }, { me }) => {
      const service = services.find(({ id }) => id === Number(goodId))
      const offer = offersOf(goodId, specsId).find(({ merchant_id }) => merchant_id === Number(merchantId))
      const address = findAddress(me.id, addressId)
      if (!service || !offer) return refuse('商家不再提供这项服务')
      if (!address) return refuse('请选择服务地址')
      if (!(Date.parse(String(time).replaceAll('-', '/')) > Date.now())) return refuse('请重新选择服务时间')
      const id = nextId(serviceOrders)
      const { nickname, phone } = address
      serviceOrders.push({
        id,
        status: 1,
        user_id: me.id,
        merchant_id: offer.merchant_id,
        service: service.id,
        order_number: `JZ${nowInSeconds()}${id}`,
        good_name: service.name,
        good_thumb: picturesOf(service)[0],
        specs_name: sizesOf(service).find((size) => size.id === Number(specsId))!.specs_name,
        merchant_name: offer.merchant_name,
        price: offer.real_price,
        time: String(time),
        create_time: formatTime(nowInSeconds()),
        nickname,
        phone,
        detailed_address: `${address.address?.replaceAll('/', '')}${address.detailed_address}`,
      })
      return ok({ orderid: id }, '下单成功')
    }),

    getNhomeOrderList: requireLogin(({ page, type }, { me }) => {
      serveAlone()
      const shown = buyerTabs[Number(type)] ?? []
      const own = serviceOrders.filter(({ user_id, status }) => user_id === me.id && shown.includes(status))
      return ok(paginate(latest(own), page).map(told))
    }),
    getOrderInfo: requireLogin(({ orderid }, { me }) => {
      const order = ofBuyer(orderid, me)
      return order ? ok(told(order)) : refuse('没有找到订单')
    }),
    cancelOrder: requireLogin(({ orderid }, { me }) => move(ofBuyer(orderid, me), [1], 0, '取消成功')),
    userEndOrder: requireLogin(({ orderid }, { me }) => move(ofBuyer(orderid, me), [4], 5, '确认成功')),
    refundOrder: requireLogin(({ orderid, refund_desc }, { me }) => {
      if (!refund_desc) return refuse('请填写取消原因')
      const order = ofBuyer(orderid, me)
      const answer = move(order, [2, 3, 4], 7, '申请成功，等待商家退款')
      if (answer.code === 1) tellFirm(order!, '有人想退家政的钱，等你答复', 7)
      return answer
    }),
    userToEvaluate: requireLogin((fields, { me }) => {
      const order = ofBuyer(fields.orderid, me)
      const answer = move(order, [5], 6, '评价成功')
      if (answer.code === 1) {
        const { user_nickname, image } = me.record
        serviceReviews.unshift({
          service: order!.service,
          user_nickname,
          image,
          merchant_name: order!.merchant_name,
          evaluate_xing: Number(fields.evaluate_xing),
          evaluate_content: String(fields.evaluate_content ?? ''),
          evaluate_img: [String(fields.evaluate_img ?? '')],
          create_time: formatTime(nowInSeconds()),
        })
      }
      return answer
    }),

    merchantOrderList: requireLogin(({ page, type }, { me }) =>
      ok(paginate(latest(ofFirm(me).filter(({ status }) => firmTabs[type]?.includes(status))), page).map(told)),
    ),
    merchantToOrder: requireLogin(({ orderid, status }, { me }) => {
      const order = ofFirm(me).find(({ id }) => id === Number(orderid))
      const to = Number(status)
      if (![3, 4].includes(to)) return refuse('不能这样修改订单')
      const answer = move(order, [to - 1], to, to === 3 ? '开始服务' : '服务完成，等用户确认')
      if (answer.code === 1 && to === 4) tellDone(order!)
      return answer
    }),
  },
  merchant: {
    getHousePeopleInfo({ id }) {
      const found = workers.find(({ housePeople }) => housePeople.id === Number(id))
      return found ? ok(found) : refuse('没有找到这位从业人员')
    },
    addComment: requireLogin(({ id, score }) => {
      if (!workers.some(({ housePeople }) => housePeople.id === Number(id))) return refuse('没有找到这位从业人员')
      return Number(score) >= 1 ? ok() : refuse('请先评分')
    }),
    Housekeeping({ page, keywords }) {
      const word = String(keywords ?? '').trim()
      const found = shops.filter((one) => one.classify_one === 112 && one.merchant_name?.includes(word))
      return ok(
        paginate(found, page).map(({ id, merchant_name, merchant_img, shop_sales_num, merchant_label, ...shop }) => ({
          id,
          merchant_name,
          merchant_img,
          shop_sales_num,
          merchant_label: String(merchant_label ?? ''),
          merchant_address: shop.merchant_address,
          latitude: shop.latitude,
          longitude: shop.longitude,
          vip: id === cleanersId ? 1 : 0,
        })),
      )
    },
    cityLife({ id, keywords, latitude, longitude }) {
      if (id) {
        const hall = serviceHalls.find((one) => one.id === Number(id))
        return hall ? ok(hall) : refuse('没有找到这家服务馆')
      }
      const found = serviceHalls.filter(({ name }) => name?.includes(String(keywords ?? '').trim()))
      const far = (hall: (typeof serviceHalls)[number]) =>
        getDistanceInMetres({ lat: latitude, lng: longitude }, { lat: hall.latitude, lng: hall.longitude })
      return ok(latitude ? found.toSorted((one, other) => far(one) - far(other)) : found)
    },
  },
}
