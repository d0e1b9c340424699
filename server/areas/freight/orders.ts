import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime, timeP } from '../../../src/common/time.ts'
import {
  freightAgreeing,
  freightOffered,
  freightPublished,
  freightSigned,
  freightUnderWay,
  type FreightOrder,
} from '../../../src/records/freight.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { refundOrder, type Payee } from '../../pay.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { addFee, findFee } from '../../data/fees.ts'
import {
  createFreightOrder,
  freightUploads,
  freightOrders,
  recordedRoutes,
  type StoredFreightOrder,
} from '../../data/freight.ts'
import { drivers, driverStatus } from '../../data/freightPeople.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { platformShopId, findShopById, findShopByOwner } from '../../data/shops.ts'

/** Service fee in yuan that a driver pays for each freight order. */
const serviceFeeInYuan = 20
/** How many seconds a driver has to pay the service fee. */
const paymentPeriod = 1800
/** Delay in seconds before the server simulates what other people do, such as signing for the goods. */
const simulationDelay = 5

const createFee = (yuan: number, payableUntil?: number) => addFee(platformShopId, yuan, payableUntil)
/** Whether a fee is paid. Its status is 2 then. */
const isFeePaid = (feeId: unknown) => findFee(feeId)?.status === 2

const getFreightDetailsUrl = ({ id }: StoredFreightOrder) => `/pages/my/driverorder/driverorderdetail?id=${id}`
/** Returns the URL of the page that lists the shipper's orders with this status. */
const getShipperOrdersUrl = (status: number) => `/pages/appmerchant/index/order/order-list?status=${status}`
const notifyShipper = ({ shopId }: StoredFreightOrder, title: string, url: string) =>
  notifyUser(findShopById(shopId)?.user_id, title, url)

/** Marks the goods as received and asks the shipper to pay or, if everything is paid, to review the driver. */
function completeDelivery(order: StoredFreightOrder, signedAt: number) {
  Object.assign(order, { status: freightSigned, get_status: 1, get_time: formatTime(signedAt) })
  const isEverythingPaid = order.shiji_postage_status && order.jishufei_status
  if (isEverythingPaid) notifyShipper(order, '货签收了，评价一下司机', getFreightDetailsUrl(order))
  else notifyShipper(order, '货签收了，运费还没付', getShipperOrdersUrl(freightSigned))
}

/** Takes an order away from its driver and offers it to all drivers again. */
function offerOrderAgain(order: StoredFreightOrder, reason: string) {
  Object.assign(order, { status: freightOffered, driverId: undefined, order_id: undefined, end_time: undefined })
  notifyShipper(order, `${reason}，货运单重新等人接`, getFreightDetailsUrl(order))
}

/** Returns the driver who receives a freight charge, or undefined for other fees, which the platform receives. */
export function findFreightPayee(feeId: unknown): Payee | undefined {
  const order = freightOrders.find(({ shiji_postage_pay_orderid: id }) => id && Number(id) === Number(feeId))
  const driver = drivers.find(({ user_id }) => user_id === order?.driverId)
  if (!driver) return undefined
  // Unlike the driver's wallet, this page always loads the current balance.
  return { id: driver.user_id, name: String(driver.staff_name), page: '/pages/appmerchant/index/index3' }
}

/** Updates all freight orders and returns them. Orders change over time and when somebody pays. */
export function updateFreightOrders() {
  for (const order of freightOrders) updateFreightOrder(order)
  return freightOrders
}

function updateFreightOrder(order: StoredFreightOrder) {
  if (order.status === freightPublished && order.offeredAt <= nowInSeconds()) order.status = freightOffered
  if (order.status === freightOffered && isFeePaid(order.order_id)) {
    order.status = freightAgreeing
    notifyShipper(order, '司机付了服务费，等你定运费', getShipperOrdersUrl(freightAgreeing))
  }
  // `findFee` doesn't return expired fees.
  const hasFeeExpired = order.driverId && !findFee(order.order_id)
  if (order.status === freightOffered && hasFeeExpired) offerOrderAgain(order, '司机没有按时付服务费')

  order.shiji_postage_status ||= Number(isFeePaid(order.shiji_postage_pay_orderid))
  order.jishufei_status ||= Number(isFeePaid(order.jishu_pay_orderid))
  if (order.status === freightUnderWay) simulateSignature(order)
}

/** Lets the recipient sign for the goods shortly after the route is complete and the shipper has paid everything. */
function simulateSignature(order: StoredFreightOrder) {
  const isEverythingDone = order.guiji_status && order.shiji_postage_status && order.jishufei_status
  if (isEverythingDone) order.signedAt ??= nowInSeconds() + simulationDelay
  if (order.signedAt && order.signedAt <= nowInSeconds()) completeDelivery(order, order.signedAt)
}

/** Returns an order as the app receives it: without internal fields, but with the driver's profile. */
function toPublicFreightOrder({ shopId, driverId, offeredAt, signedAt, ...order }: StoredFreightOrder): FreightOrder {
  if (!driverId) return order
  const driver = drivers.find(({ user_id }) => user_id === driverId)
  const { chengyundanwei, staff_name, phone, car_num, car_numb } = driver ?? {}
  return { ...order, sj: { chengyundanwei, staff_name, phone, car_num, car_numb } }
}

/** Replies with one page of the matching orders, newest first. */
function replyWithOrders(page: unknown, isMatch: (order: StoredFreightOrder) => boolean) {
  const matchingOrders = updateFreightOrders().filter(isMatch).toReversed()
  return ok(paginate(matchingOrders, page).map(toPublicFreightOrder))
}

const isAvailableToDrivers = ({ status, driverId }: StoredFreightOrder) => status === freightOffered && !driverId
const isShipper = ({ shopId }: StoredFreightOrder, person?: Person) =>
  person !== undefined && findShopByOwner(person.id)?.id === shopId

const findFreightOrder = (id: unknown) => updateFreightOrders().find((order) => order.id === Number(id))
/** Finds a freight order by the id of the driver's service fee, which also identifies the recorded route. */
const findOrderByServiceFee = (feeId: unknown) =>
  updateFreightOrders().find(({ order_id }) => order_id && order_id === Number(feeId))
/** Finds a freight order by its id, but only if this user is the driver. */
function findOrderOfDriver(driver: Person, id: unknown) {
  const order = findFreightOrder(id)
  return order?.driverId === driver.id ? order : undefined
}

/** Whether the goods are on their way to this person, or have arrived. Recipients are recognized by phone number. */
const isRecipient = (order: StoredFreightOrder, person?: Person) =>
  Boolean(person?.mobile) && order.status >= freightUnderWay && order.get_user_phone === person?.mobile

/** Whether this person is the order's shipper, recipient or driver. */
const isOrderParty = (order: StoredFreightOrder, person?: Person) =>
  isShipper(order, person) || isRecipient(order, person) || (person !== undefined && order.driverId === person.id)

const statusChangedError = '订单状态已经变了，请刷新'
const notFoundError = '没有找到订单'
const routeCompleteError = '这个订单的轨迹已经记录过了'

/** Replies with an order that only its shipper, recipient and driver may see. */
const getOrderReplyForParty = requireLogin(({ id }, { me }) => {
  const order = findFreightOrder(id)
  if (order && isOrderParty(order, me)) return ok(toPublicFreightOrder(order))
  return refuse(order?.driverId ? '订单已经被别人接了' : notFoundError)
})

/** Finds an order whose goods are on their way to this recipient. */
function findOrderToSign(id: unknown, recipient: Person) {
  const order = findFreightOrder(id)
  return order?.status === freightUnderWay && isRecipient(order, recipient) ? order : undefined
}

/** Sends the recipient a text message with the code needed to sign for the goods. */
export const sendFreightSigningCode = ({ order_id }: Fields, recipient: Person) =>
  findOrderToSign(order_id, recipient) ? sendSmsCode(recipient.mobile) : refuse('没有等您签收的货运单')

/** Lets the recipient sign for the goods with the code from the text message. */
export function signForFreight({ id, code }: Fields, recipient: Person) {
  const order = findOrderToSign(id, recipient)
  if (!order) return refuse('没有等您签收的货运单')
  if (!redeemSmsCode(recipient.mobile, code)) return refuse('验证码不对')
  completeDelivery(order, nowInSeconds())
  return ok(null, '收货成功')
}

/** The fields of a new order that the app may set. */
const orderFieldNames = [
  'merchant_name',
  'merchant_user_name',
  'merchant_user_phone',
  'send_address',
  'get_user_name',
  'get_user_phone',
  'get_user_address',
  'car',
  'peizhi',
  'xiangchang',
  'zaizhong',
  'zaifang',
  'goods_name',
  'descc',
  'goods_num',
  'good_img_thumbnail',
  'fahuo_timea',
  'daohuo_time',
  'xiehuoshijian',
  'postage',
  'jishufei',
  'pay_type',
  'beizhu',
]

/** Returns the filled-in fields of a new order as strings. Ignores all fields that the app may not set. */
function pickOrderFields(params: Fields): Record<string, string | undefined> {
  const filledFields = orderFieldNames.filter((name) => params[name])
  return Object.fromEntries(filledFields.map((name) => [name, String(params[name])]))
}

/** Labels of the required fields. Drivers need this information to decide whether to take an order. */
const requiredFields = {
  goods_name: '货物名称',
  send_address: '发货地址',
  get_user_address: '收货地址',
  fahuo_timea: '装货时间',
  postage: '运费',
}

/** Freight orders: merchants publish them, and drivers transport the goods. */
export const freightOrderArea: Area = {
  door: {
    zizhuOrderListForPay: ({ page }) => replyWithOrders(page, isAvailableToDrivers),
    zizhuOrderForSjList: requireLogin(({ status, page }, { me }) => {
      // The delivery list sends 0 for unsigned and 1 for signed orders. All other lists send a freight status.
      const deliveryStatuses: Record<number, number[]> = { 0: [freightAgreeing, freightUnderWay], 1: [freightSigned] }
      const statuses = deliveryStatuses[Number(status)] ?? [Number(status)]
      return replyWithOrders(page, (order) => order.driverId === me.id && statuses.includes(order.status))
    }),
    zizhuOrderForMerList: requireMerchant(({ status, page }, shop) =>
      replyWithOrders(page, (order) => order.shopId === shop.id && order.status === Number(status)),
    ),
    zizhuOrderList: requireLogin(({ status, page }, { me }) => {
      // The recipient's list sends 3 for signed orders, and another number for orders on their way.
      const freightStatus = Number(status) === 3 ? freightSigned : freightUnderWay
      return replyWithOrders(page, (order) => isRecipient(order, me) && order.status === freightStatus)
    }),
    zizhuOrderDetail(fields, context) {
      const order = findFreightOrder(fields.id)
      if (order && isAvailableToDrivers(order)) return ok(toPublicFreightOrder(order))
      return getOrderReplyForParty(fields, context)
    },

    upSelfOrderData: requireMerchant((fields, shop) => {
      // The shorter of the app's two order forms sends the weight instead of the quantity, and describes the vehicle in
      // a single field.
      const { goods_num, weight, car, cheliangyaoqiu } = fields
      const orderFields = pickOrderFields({ ...fields, goods_num: goods_num || weight, car: car || cheliangyaoqiu })
      const missingFields = Object.entries(requiredFields).filter(([name]) => !orderFields[name]?.trim())
      if (missingFields.length) return refuse(`还没有填写${missingFields.map(([, label]) => label).join('、')}`)
      if (toCents(orderFields.postage) <= 0) return refuse('运费请填写数字')

      freightOrders.push({
        ...createFreightOrder(nextId(freightOrders), shop.id, freightPublished, 0, { pay_type: '', ...orderFields }),
        create_at: formatTime(nowInSeconds()),
        offeredAt: nowInSeconds() + simulationDelay,
      })
      return ok(null, '发布成功')
    }),
    sjJiedan: requireLogin(({ id }, { me }) => {
      const order = findFreightOrder(id)
      if (me.record.is_sj !== driverStatus.approved) return refuse('您还不是司机')
      if (!order || !isAvailableToDrivers(order)) return refuse('订单已经被别人接了')
      if (isShipper(order, me)) return refuse('不能接自己发的单')
      const payableUntil = nowInSeconds() + paymentPeriod
      const feeId = createFee(serviceFeeInYuan, payableUntil)
      Object.assign(order, { driverId: me.id, order_id: feeId, end_time: timeP(payableUntil) })
      notifyShipper(order, '有司机接了你的货运单', getFreightDetailsUrl(order))
      return ok({ orderId: feeId }, '接单成功')
    }),
    upOrderInfoFromMer: requireMerchant(({ id, shiji_postage, jishufei }, shop) => {
      const order = findFreightOrder(id)
      if (order?.shopId !== shop.id) return refuse(notFoundError)
      if (order.status !== freightAgreeing) return refuse(statusChangedError)
      const chargeInCents = toCents(shiji_postage)
      const feeInCents = toCents(jishufei)
      if (chargeInCents <= 0 || feeInCents <= 0) return refuse('请填写运费和技术服务费')
      Object.assign(order, { shiji_postage: toYuan(chargeInCents), jishufei: toYuan(feeInCents) })
      const driverOrdersUrl = `/pages/my/driverorder/freightDriver?status=${freightAgreeing}`
      notifyUser(order.driverId, '发货方定了运费，等你确认', driverOrdersUrl)
      return ok(null, '修改成功')
    }),
    sjQueren: requireLogin(({ id }, { me }) => {
      const order = findOrderOfDriver(me, id)
      if (order?.status !== freightAgreeing) return refuse(order ? statusChangedError : notFoundError)
      const chargeInCents = toCents(order.shiji_postage)
      const feeInCents = toCents(order.jishufei)
      if (chargeInCents <= 0 || feeInCents <= 0) return refuse('发货方还没有填写运费和技术服务费')
      Object.assign(order, {
        status: freightUnderWay,
        sj_ok_time: formatTime(nowInSeconds()),
        shiji_postage_pay_orderid: createFee(chargeInCents / 100),
        jishu_pay_orderid: createFee(feeInCents / 100),
      })
      notifyShipper(order, '司机确认了运费，等你付款', getShipperOrdersUrl(freightUnderWay))
      const recipientId = findPersonByMobile(order.get_user_phone)?.id
      const signingUrl = `/pages/doorDupplyChain/buyWood/zhizu/zjorderdetail?id=${order.id}`
      notifyUser(recipientId, '有货发给你，到了请签收', signingUrl)
      return ok(null, '确认成功')
    }),
    selfOrderRefund: requireLogin(({ id }, { me }) => {
      const order = findOrderOfDriver(me, id)
      if (order?.status !== freightAgreeing) return refuse(order ? statusChangedError : notFoundError)
      if (order.order_id) refundOrder(Number(order.order_id))
      offerOrderAgain(order, '司机取消了')
      return ok(null, '取消成功，服务费已退回')
    }),

    zizhuOrderLogUp: requireLogin(({ id, descc, content, contentb }, { me }) => {
      const order = findOrderOfDriver(me, id)
      if (order?.status !== freightUnderWay) return refuse(order ? statusChangedError : notFoundError)
      const joinPaths = (paths: unknown) => [paths ?? []].flat().join('|')
      freightUploads.push({
        id: nextId(freightUploads),
        orderId: order.id,
        create_at: formatTime(nowInSeconds()),
        descc: String(descc ?? ''),
        content: joinPaths(content),
        contentb: joinPaths(contentb),
      })
      return ok(null, '上传成功')
    }),
    zizhuOrderLog: requireLogin(({ id }, { me }) => {
      const order = findFreightOrder(id)
      if (!order || !isOrderParty(order, me)) return refuse(notFoundError)
      const uploads = freightUploads.filter(({ orderId }) => orderId === order.id)
      return ok(uploads.map(({ orderId, ...upload }) => upload))
    }),

    guijiForOrder: requireLogin(({ order_id }, { me }) => {
      const order = findOrderByServiceFee(order_id)
      if (!order || !isOrderParty(order, me)) return refuse(notFoundError)
      const routes = recordedRoutes.filter((route) => route.order_id === Number(order_id))
      return ok(routes.map(({ content }) => ({ content })))
    }),
    upGuiji: requireLogin(({ order_id, content }, { me }) => {
      const order = findOrderByServiceFee(order_id)
      if (order?.driverId !== me.id) return refuse(notFoundError)
      if (order.guiji_status) return refuse(routeCompleteError)
      const newRoute = { order_id: Number(order_id), content: String(content) }
      const oldIndex = recordedRoutes.findIndex((route) => route.order_id === newRoute.order_id)
      if (oldIndex >= 0) recordedRoutes[oldIndex] = newRoute
      else recordedRoutes.push(newRoute)
      return ok(null, '上传成功')
    }),
    upGuijiEnd: requireLogin(({ order_id: id }, { me }) => {
      // Unlike in `upGuiji`, the app sends the id of the freight order as `order_id`.
      const order = findOrderOfDriver(me, id)
      if (!order || order.status < freightUnderWay) return refuse(notFoundError)
      if (order.guiji_status) return refuse(routeCompleteError)
      order.guiji_status = 1
      return ok(null, '轨迹已保存')
    }),

    comment: requireLogin(({ id, comment_star, comment_descc }, { me }) => {
      const order = findFreightOrder(id)
      if (!order || !isShipper(order, me)) return refuse(notFoundError)
      if (order.status !== freightSigned || order.comment_status) return refuse('这个订单不能评价')
      Object.assign(order, {
        comment_status: 1,
        comment_star: Number(comment_star) || 0,
        comment_descc: String(comment_descc ?? ''),
      })
      return ok(null, '评价成功')
    }),
  },
  payment: {
    getOrderInfoFromId: requireLogin(({ orderId }) => {
      const fee = findFee(orderId)
      if (!fee) return refuse('付款时间已经过了')
      return ok({ ...fee, merInfo: { merchant_name: findShopById(fee.shopId)?.merchant_name } })
    }),
  },
}
