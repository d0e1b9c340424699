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
import { addFee, findUnexpiredFee } from '../../data/fees.ts'
import {
  createFreightOrder,
  freightUploads,
  freightOrders,
  recordedRoutes,
  type StoredFreightOrder,
} from '../../data/freight.ts'
import { driverStatus, findDriverProfile } from '../../data/freightPeople.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonByMobile, type Person } from '../../data/people.ts'
import { platformShopId, findShopById, findShopByOwner } from '../../data/shops.ts'
import { refundOrder, type Payee } from '../../pay.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

/** Service fee in yuan that a driver pays for each freight order. */
const serviceFeeInYuan = 20
/** Time that a driver has to pay the service fee after taking an order. */
const paymentPeriodInSeconds = 1800
/** Delay before the server simulates another person's action, such as the recipient's signature. */
const simulationDelayInSeconds = 5
/**
 * An order has a status field for each of its steps, such as `guiji_status` for the recording of the route. This value
 * means that the step is complete.
 */
const stepComplete = 1

/** Creates an unpaid fee for a freight order and returns the fee's id. The payment page shows the platform as payee. */
const createFreightFee = (yuan: number, payableUntil?: number) => addFee(platformShopId, yuan, payableUntil)

function isFeePaid(feeId: unknown) {
  const paidStatus = 2
  return findUnexpiredFee(feeId)?.status === paidStatus
}

/** Whether the shipper has paid both the freight charge and the technical service fee. */
const hasShipperPaid = ({ shiji_postage_status, jishufei_status }: StoredFreightOrder) =>
  shiji_postage_status === stepComplete && jishufei_status === stepComplete

const getFreightDetailsUrl = ({ id }: StoredFreightOrder) => `/pages/my/driverorder/driverorderdetail?id=${id}`
/** Returns the URL of the page that lists the shipper's orders with this status. */
const getShipperOrdersUrl = (status: number) => `/pages/appmerchant/index/order/order-list?status=${status}`
/** Sends the shipper of an order a notice. A tap on the notice opens `url`. */
const notifyShipper = ({ shopId }: StoredFreightOrder, title: string, url: string) =>
  notifyUser(findShopById(shopId)?.user_id, title, url)

/** Marks the goods as received. Then asks the shipper to pay or, if everything is paid, to review the driver. */
function recordSignatureAndNotifyShipper(order: StoredFreightOrder, signedAt: number) {
  Object.assign(order, { status: freightSigned, get_status: stepComplete, get_time: formatTime(signedAt) })
  if (hasShipperPaid(order)) notifyShipper(order, '货签收了，评价一下司机', getFreightDetailsUrl(order))
  else notifyShipper(order, '货签收了，运费还没付', getShipperOrdersUrl(freightSigned))
}

/** Takes an order away from its driver, offers it to all drivers again, and tells the shipper the reason. */
function withdrawOrderFromDriver(order: StoredFreightOrder, reason: string) {
  // `order_id` is the driver's service fee, and `end_time` the deadline for paying it.
  Object.assign(order, { status: freightOffered, driverId: undefined, order_id: undefined, end_time: undefined })
  // Drivers who look for an order see `postage`. The shipper may have changed the freight charge in the meantime.
  order.postage = order.shiji_postage
  notifyShipper(order, `${reason}，货运单重新等人接`, getFreightDetailsUrl(order))
}

/** Returns the driver who receives a freight charge, or undefined for other fees, which the platform receives. */
export function findFreightPayee(feeId: unknown): Payee | undefined {
  const order = freightOrders.find(
    ({ shiji_postage_pay_orderid: chargeId }) => chargeId && Number(chargeId) === Number(feeId),
  )
  const driver = findDriverProfile(order?.driverId)
  if (!driver) return undefined
  // After the payment, the driver gets a notice that opens this page.
  const balancePage = '/pages/appmerchant/index/index3'
  return { id: driver.user_id, name: String(driver.staff_name), page: balancePage }
}

/**
 * Updates the status of all freight orders, for example after a payment or a missed deadline, and returns the orders.
 * The server has no background jobs, so call this function before reading `freightOrders`.
 */
export function updateFreightOrderStatuses() {
  for (const order of freightOrders) updateFreightOrderStatus(order)
  return freightOrders
}

function updateFreightOrderStatus(order: StoredFreightOrder) {
  const { shiji_postage_pay_orderid: freightChargeId, jishu_pay_orderid: technicalServiceFeeId } = order
  if (order.status === freightPublished && order.offeredAt <= nowInSeconds()) order.status = freightOffered
  if (order.status === freightOffered && order.driverId) continueOrWithdrawFreightOrder(order)
  if (isFeePaid(freightChargeId)) order.shiji_postage_status = stepComplete
  if (isFeePaid(technicalServiceFeeId)) order.jishufei_status = stepComplete
  if (order.status === freightUnderWay) simulateRecipientSignature(order)
}

/** Continues an order once its driver has paid the service fee, or withdraws it if the driver misses the deadline. */
function continueOrWithdrawFreightOrder(order: StoredFreightOrder) {
  const serviceFeeId = order.order_id
  if (isFeePaid(serviceFeeId)) {
    order.status = freightAgreeing
    notifyShipper(order, '司机付了服务费，等你定运费', getShipperOrdersUrl(freightAgreeing))
    return
  }
  // `findUnexpiredFee` doesn't return expired fees.
  const hasFeeExpired = !findUnexpiredFee(serviceFeeId)
  if (hasFeeExpired) withdrawOrderFromDriver(order, '司机没有按时付服务费')
}

/** Simulates the recipient's signature soon after the route is complete and the shipper has paid everything. */
function simulateRecipientSignature(order: StoredFreightOrder) {
  const isReadyToSign = order.guiji_status === stepComplete && hasShipperPaid(order)
  if (isReadyToSign && !order.signedAt) order.signedAt = nowInSeconds() + simulationDelayInSeconds
  if (order.signedAt && order.signedAt <= nowInSeconds()) recordSignatureAndNotifyShipper(order, order.signedAt)
}

/** Converts a stored order to the record that the API returns, which contains the driver's contact and vehicle. */
function toFreightOrder({ shopId, driverId, offeredAt, signedAt, ...order }: StoredFreightOrder): FreightOrder {
  if (!driverId) return order
  const { chengyundanwei, staff_name, phone, car_num, car_numb } = findDriverProfile(driverId) ?? {}
  // The app expects the driver in `sj`.
  return { ...order, sj: { chengyundanwei, staff_name, phone, car_num, car_numb } }
}

/** Replies with one page of the matching freight orders, newest first. */
function replyWithFreightOrders(page: unknown, isMatch: (order: StoredFreightOrder) => boolean) {
  const matchingOrders = updateFreightOrderStatuses().filter(isMatch).toReversed()
  return ok(paginate(matchingOrders, page).map(toFreightOrder))
}

const isAvailableToDrivers = ({ status, driverId }: StoredFreightOrder) => status === freightOffered && !driverId

/** Whether this person owns the shop that ships the goods. */
const isShipper = ({ shopId }: StoredFreightOrder, person: Person) => findShopByOwner(person.id)?.id === shopId

/** Finds a freight order by its id, after updating the status of all orders. */
const findFreightOrder = (id: unknown) => updateFreightOrderStatuses().find((order) => order.id === Number(id))
/** Finds a freight order by the id of the driver's service fee. Recorded routes are stored under the same id. */
const findFreightOrderByServiceFee = (feeId: unknown) =>
  updateFreightOrderStatuses().find(({ order_id: serviceFeeId }) => serviceFeeId && serviceFeeId === Number(feeId))
/** Finds a freight order by its id, but only if this person is its driver. */
function findFreightOrderOfDriver(driver: Person, id: unknown) {
  const order = findFreightOrder(id)
  return order?.driverId === driver.id ? order : undefined
}

/**
 * Whether this person is the recipient of goods that are on their way or have arrived. The shipper has entered the
 * recipient's phone number in the order.
 */
const isRecipient = (order: StoredFreightOrder, person: Person) =>
  Boolean(person.mobile) && order.status >= freightUnderWay && order.get_user_phone === person.mobile

/** Whether this person is the order's shipper, recipient or driver. */
const isInvolvedInOrder = (order: StoredFreightOrder, person: Person) =>
  isShipper(order, person) || isRecipient(order, person) || order.driverId === person.id

const statusChangedError = '订单状态已经变了，请刷新'
const notFoundError = '没有找到订单'
const routeCompleteError = '这个订单的轨迹已经记录过了'

/** Replies with the details of an order, but only to its shipper, recipient and driver. */
const replyWithOrderIfInvolved = requireLogin(({ id }, { me }) => {
  const order = findFreightOrder(id)
  if (order && isInvolvedInOrder(order, me)) return ok(toFreightOrder(order))
  // Drivers can still see an order in their list that another driver has just taken.
  return refuse(order?.driverId ? '订单已经被别人接了' : notFoundError)
})

/** Finds an order whose goods are on their way to this recipient, who hasn't signed for them yet. */
function findOrderAwaitingSignature(id: unknown, recipient: Person) {
  const order = findFreightOrder(id)
  return order?.status === freightUnderWay && isRecipient(order, recipient) ? order : undefined
}

/** Sends the recipient a text message with the code needed to sign for the goods. */
export function sendFreightSigningCode({ order_id: id }: Fields, recipient: Person) {
  const order = findOrderAwaitingSignature(id, recipient)
  return order ? sendSmsCode(recipient.mobile) : refuse('没有等您签收的货运单')
}

/** Records the recipient's signature for the goods if the code from the text message is correct. */
export function signForFreight({ id, code }: Fields, recipient: Person) {
  const order = findOrderAwaitingSignature(id, recipient)
  if (!order) return refuse('没有等您签收的货运单')
  if (!redeemSmsCode(recipient.mobile, code)) return refuse('验证码不对')
  recordSignatureAndNotifyShipper(order, nowInSeconds())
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

/** Returns the request parameters for a new order as strings. Skips empty ones and those that the app may not set. */
function pickNewFreightOrderFields(params: Fields): Record<string, string | undefined> {
  const filledFields = orderFieldNames.filter((name) => params[name])
  return Object.fromEntries(filledFields.map((name) => [name, String(params[name])]))
}

/** Labels of the fields that a new order must have. Drivers need this information to choose an order. */
const requiredOrderFields = {
  goods_name: '货物名称',
  send_address: '发货地址',
  get_user_address: '收货地址',
  fahuo_timea: '装货时间',
  postage: '运费',
}

/** Freight orders: merchants publish them, and drivers transport the goods. */
export const freightOrderArea: Area = {
  door: {
    zizhuOrderListForPay: ({ page }) => replyWithFreightOrders(page, isAvailableToDrivers),
    zizhuOrderForSjList: requireLogin(({ status, page }, { me }) => {
      // The delivery page sends 0 for unsigned and 1 for signed orders. Other pages send a freight status, from 2 to 5.
      const deliveryStatuses: Record<number, number[]> = { 0: [freightAgreeing, freightUnderWay], 1: [freightSigned] }
      const statuses = deliveryStatuses[Number(status)] ?? [Number(status)]
      return replyWithFreightOrders(page, (order) => order.driverId === me.id && statuses.includes(order.status))
    }),
    zizhuOrderForMerList: requireMerchant(({ status, page }, shop) =>
      replyWithFreightOrders(page, (order) => order.shopId === shop.id && order.status === Number(status)),
    ),
    zizhuOrderList: requireLogin(({ status, page }, { me }) => {
      // The recipient's page sends 3 for orders that are signed for, and other numbers for orders on their way.
      const freightStatus = Number(status) === 3 ? freightSigned : freightUnderWay
      return replyWithFreightOrders(page, (order) => isRecipient(order, me) && order.status === freightStatus)
    }),
    zizhuOrderDetail(fields, context) {
      const order = findFreightOrder(fields.id)
      if (order && isAvailableToDrivers(order)) return ok(toFreightOrder(order))
      return replyWithOrderIfInvolved(fields, context)
    },

    upSelfOrderData: requireMerchant((fields, shop) => {
      // The app has two order forms. The short one sends `weight` and `cheliangyaoqiu` (vehicle requirements) instead
      // of `goods_num` and `car`.
      const { goods_num, weight, car, cheliangyaoqiu } = fields
      const orderFields = pickNewFreightOrderFields({
        ...fields,
        goods_num: goods_num || weight,
        car: car || cheliangyaoqiu,
      })
      const missingFields = Object.entries(requiredOrderFields).filter(([name]) => !orderFields[name]?.trim())
      if (missingFields.length) return refuse(`还没有填写${missingFields.map(([, label]) => label).join('、')}`)
      if (toCents(orderFields.postage) <= 0) return refuse('运费请填写数字')

      freightOrders.push({
        ...createFreightOrder(nextId(), shop.id, freightPublished, 0, { pay_type: '', ...orderFields }),
        create_at: formatTime(nowInSeconds()),
        offeredAt: nowInSeconds() + simulationDelayInSeconds,
      })
      return ok(null, '发布成功')
    }),
    sjJiedan: requireLogin(({ id }, { me }) => {
      const order = findFreightOrder(id)
      if (me.record.is_sj !== driverStatus.approved) return refuse('您还不是司机')
      if (!order || !isAvailableToDrivers(order)) return refuse('订单已经被别人接了')
      if (isShipper(order, me)) return refuse('不能接自己发的单')
      const payableUntil = nowInSeconds() + paymentPeriodInSeconds
      const feeId = createFreightFee(serviceFeeInYuan, payableUntil)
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
      const order = findFreightOrderOfDriver(me, id)
      if (order?.status !== freightAgreeing) return refuse(order ? statusChangedError : notFoundError)
      const chargeInCents = toCents(order.shiji_postage)
      const feeInCents = toCents(order.jishufei)
      if (chargeInCents <= 0 || feeInCents <= 0) return refuse('发货方还没有填写运费和技术服务费')
      Object.assign(order, {
        status: freightUnderWay,
        sj_ok_time: formatTime(nowInSeconds()),
        shiji_postage_pay_orderid: createFreightFee(chargeInCents / 100),
        jishu_pay_orderid: createFreightFee(feeInCents / 100),
      })
      notifyShipper(order, '司机确认了运费，等你付款', getShipperOrdersUrl(freightUnderWay))
      const recipientId = findPersonByMobile(order.get_user_phone)?.id
      const signingUrl = `/pages/doorDupplyChain/buyWood/zhizu/zjorderdetail?id=${order.id}`
      notifyUser(recipientId, '有货发给你，到了请签收', signingUrl)
      return ok(null, '确认成功')
    }),
    selfOrderRefund: requireLogin(({ id }, { me }) => {
      const order = findFreightOrderOfDriver(me, id)
      if (order?.status !== freightAgreeing) return refuse(order ? statusChangedError : notFoundError)
      if (order.order_id) refundOrder(Number(order.order_id))
      withdrawOrderFromDriver(order, '司机取消了')
      return ok(null, '取消成功，服务费已退回')
    }),

    zizhuOrderLogUp: requireLogin(({ id, descc, content, contentb }, { me }) => {
      const order = findFreightOrderOfDriver(me, id)
      if (!order || order.status < freightUnderWay) return refuse(order ? statusChangedError : notFoundError)
      const joinPaths = (paths: unknown) => [paths ?? []].flat().join('|')
      freightUploads.push({
        id: nextId(),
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
      if (!order || !isInvolvedInOrder(order, me)) return refuse(notFoundError)
      const uploads = freightUploads.filter(({ orderId }) => orderId === order.id)
      return ok(uploads.map(({ orderId, ...upload }) => upload))
    }),

    guijiForOrder: requireLogin(({ order_id }, { me }) => {
      const order = findFreightOrderByServiceFee(order_id)
      if (!order || !isInvolvedInOrder(order, me)) return refuse(notFoundError)
      const routes = recordedRoutes.filter((route) => route.order_id === Number(order_id))
      return ok(routes.map(({ content }) => ({ content })))
    }),
    upGuiji: requireLogin(({ order_id, content }, { me }) => {
      const order = findFreightOrderByServiceFee(order_id)
      if (order?.driverId !== me.id) return refuse(notFoundError)
      if (order.guiji_status) return refuse(routeCompleteError)
      const newRoute = { order_id: Number(order_id), content: String(content) }
      const oldIndex = recordedRoutes.findIndex((route) => route.order_id === newRoute.order_id)
      if (oldIndex >= 0) recordedRoutes[oldIndex] = newRoute
      else recordedRoutes.push(newRoute)
      return ok(null, '上传成功')
    }),
    upGuijiEnd: requireLogin(({ order_id: id }, { me }) => {
      // This `order_id` is the id of the freight order. In `upGuiji`, it is the id of the service fee.
      const order = findFreightOrderOfDriver(me, id)
      if (!order || order.status < freightUnderWay) return refuse(notFoundError)
      if (order.guiji_status) return refuse(routeCompleteError)
      order.guiji_status = stepComplete
      return ok(null, '轨迹已保存')
    }),

    comment: requireLogin(({ id, comment_star, comment_descc }, { me }) => {
      const order = findFreightOrder(id)
      if (!order || !isShipper(order, me)) return refuse(notFoundError)
      if (order.status !== freightSigned || order.comment_status) return refuse('这个订单不能评价')
      Object.assign(order, {
        comment_status: stepComplete,
        comment_star: Number(comment_star) || 0,
        comment_descc: String(comment_descc ?? ''),
      })
      return ok(null, '评价成功')
    }),
  },
  payment: {
    getOrderInfoFromId: requireLogin(({ orderId }) => {
      const fee = findUnexpiredFee(orderId)
      if (!fee) return refuse('付款时间已经过了')
      return ok({ ...fee, merInfo: { merchant_name: findShopById(fee.shopId)?.merchant_name } })
    }),
  },
}
