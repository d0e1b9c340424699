import type { DoorReview } from '../../../src/areas/doors/doorProduct.ts'
import { parseJson, arrayOrEmpty } from '../../../src/common/coerce.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { DoorOrder } from '../../../src/records/doorOrder.ts'
import { DoorState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import {
  calculateDoorOrderAmounts,
  createDoorOrder,
  createDoorOrderLines,
  doorOrders,
  getOrderTypeForSupplier,
  type StoredDoorOrder,
} from '../../data/doorOrders.ts'
import {
  getStoreBrandId,
  getStoreBrands,
  doorCart,
  findDoorProduct,
  findDoorVariant,
  findDoorSupplier,
  findShopIdOfBrand,
  getVariantStock,
} from '../../data/doors.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { startPayment, startPaymentInWeChatBrowser, registerOrderKind, refundOrder } from '../../pay.ts'
import { getQrCodePath } from '../../pictures/paths.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { sendFreightSigningCode, signForFreight } from '../freight/orders.ts'
import { isStaffOfSupplier } from './people.ts'

type OrderStage = 'request' | 'order'
/** The types of payment for an order, numbered as in the app's `payment_order` parameter. */
const paymentTypes = { deposit: 1, finalPayment: 2, shippingFee: 3 }
/** The app sends this `status` for the tab that shows order requests. No order ever has this status. */
const requestTabStatus = 233

/** Number of seconds that the simulated supplier takes for each step, such as shipping the doors. */
const simulatedWorkTime = 6

/** Whether a payment has been made. Its time is 0 until then. */
const isPaymentMade = (paymentTime: unknown) => Number(paymentTime) > 0

/** Returns a payment's amount in cents, or 0 if the buyer can't make this payment now. */
function getAmountDueInCents(order: StoredDoorOrder, paymentType: number, includeShippingFee = false) {
  if (paymentType === paymentTypes.deposit) {
    const isDepositDue = order.status === DoorState.depositDue && !isPaymentMade(order.deposit_time)
    return isDepositDue ? toCents(order.deposit) : 0
  }
  // Consumers make the final payment before shipping, once the salesman has measured the doors. Dealers make the final
  // payment after shipping.
  const isConsumerOrder = Boolean(order.is_merchant)
  const firstPayableStatus = isConsumerOrder ? DoorState.depositPaid : DoorState.sent
  const isPayable = order.status >= firstPayableStatus && order.status <= DoorState.finished
  if (!isPayable) return 0

  const finalPayment = isPaymentMade(order.small_balance_time) ? 0 : toCents(order.small_balance)
  const shippingFee = isPaymentMade(order.postage_time) ? 0 : toCents(order.postage)
  if (paymentType === paymentTypes.shippingFee) return shippingFee
  if (paymentType === paymentTypes.finalPayment) return includeShippingFee ? finalPayment + shippingFee : finalPayment
  return 0
}

/** Returns the status that an order gets on delivery, or undefined if the order isn't on its way to the buyer. */
function findStatusAfterDelivery({ status, order_type }: StoredDoorOrder) {
  const isReserved = order_type === OrderKind.doorsReserved
  if (status === DoorState.sent && !isReserved) return DoorState.restDue
  if (status === DoorState.reservedSent && isReserved) return DoorState.finished
  return undefined
}

/** Whether the final payment and the shipping fee have been paid. An amount of 0 counts as paid. */
function isOrderFullyPaid(order: StoredDoorOrder) {
  const isFinalPaymentSettled = toCents(order.small_balance) === 0 || isPaymentMade(order.small_balance_time)
  const isShippingFeeSettled = toCents(order.postage) === 0 || isPaymentMade(order.postage_time)
  return isFinalPaymentSettled && isShippingFeeSettled
}

function changeOrderStatus(order: StoredDoorOrder, status: DoorState) {
  order.status = status
  order.statusSince = nowInSeconds()
}

/** Approves an order request, saves the supplier's terms, and notifies the buyer. */
function approveRequestAndNotifyBuyer(order: StoredDoorOrder, terms: Partial<StoredDoorOrder>) {
  Object.assign(order, terms, { approved: true })
  changeOrderStatus(order, DoorState.depositDue)
  const requestPage = `/pages/doorDupplyChain/my/orderDetail?id=${order.requestId}&type=1`
  notifyUser(order.buyer, '订单审核通过了，等你付款', requestPage)
}

/**
 * Updates an order's status as if the supplier had worked on the order since the last change. The simulated supplier
 * ships doors and accepts refunds. Requests are only approved automatically if the supplier has no managers in the
 * sample data.
 */
export function simulateOrderProgress(order: StoredDoorOrder): StoredDoorOrder {
  const isReserved = order.order_type === OrderKind.doorsReserved
  if (order.status === DoorState.restDue && isOrderFullyPaid(order)) {
    changeOrderStatus(order, isReserved ? DoorState.reservedSent : DoorState.finished)
  }
  if (nowInSeconds() - order.statusSince < simulatedWorkTime) return order

  const { managers, shippingAddresses } = findDoorSupplier(order.shop)!
  if (order.status === DoorState.toReview && !managers.length)
    approveRequestAndNotifyBuyer(order, { merchant_address: shippingAddresses[0] })
  if (order.status === DoorState.depositPaid) changeOrderStatus(order, isReserved ? DoorState.restDue : DoorState.sent)
  if (order.status === DoorState.returning) {
    changeOrderStatus(order, DoorState.refunded)
    refundOrder(order.id)
  }
  return order
}

/** Finds an order by its own id or by the id of its request, and updates the order's status. */
function findDoorOrder(id: unknown, stage: OrderStage) {
  const idField = stage === 'request' ? 'requestId' : 'id'
  const order = doorOrders.find((otherOrder) => otherOrder[idField] === Number(id))
  if (!order) return undefined
  // A request only becomes an order once the supplier has approved the request.
  if (stage === 'order' && !order.approved) return undefined
  return simulateOrderProgress(order)
}

/**
 * Whether a user may see an order. Everybody may see orders placed by a salesman, because consumers open them by
 * scanning the salesman's QR code.
 */
const canSeeOrder = (order: StoredDoorOrder, me: Person) =>
  order.buyer === me.id ||
  order.is_merchant === 1 ||
  isStaffOfSupplier(me.id, 'managers', order.shop) ||
  isStaffOfSupplier(me.id, 'drivers', order.shop)

/** Returns an order's products. If a salesman placed the order, the products have no shipping fee. */
export const getOrderLines = (order: StoredDoorOrder) =>
  order.lines.map(({ norm, count, price, postage }) => {
    const { name, good_id } = findDoorVariant(norm)!
    const { good_name, picture } = findDoorProduct(good_id)!
    return { good_name, picture, name, price, postage: order.is_merchant ? 0 : postage, order_num: count }
  })

/** Returns the status of a request, which is waiting either for the supplier's review or for the deposit. */
const getRequestStatus = ({ approved }: StoredDoorOrder) => (approved ? DoorState.depositDue : DoorState.toReview)

/** Converts an order to a list row for the app. Lists of requests use different field names than lists of orders. */
export function toOrderListRecord(storedOrder: StoredDoorOrder, stage: OrderStage): DoorOrder {
  const { buyer, salesman, shop, brand, approved, statusSince, requestId, lines, address_data, ...publicFields } =
    storedOrder
  const paymentPeriod = Number(storedOrder.credit_time) || 30
  const secondsPerDay = 86_400
  const small_balance_time_up = Number(storedOrder.create_time) + paymentPeriod * secondsPerDay
  const products = getOrderLines(storedOrder)

  if (stage === 'order') {
    return {
      ...publicFields,
      small_balance_time_up,
      address_data: JSON.stringify(address_data),
      googInfo: products.map(({ picture, postage, ...product }) => ({
        ...product,
        good_img_thumbnail: picture,
        good_postage: postage,
      })),
    }
  }
  const { merchant_name, ...requestFields } = publicFields
  const details = products.map(({ picture, name, postage, ...product }) => ({
    ...product,
    good_img: picture,
    norm_name: name,
    good_postage: postage,
  }))
  return {
    ...requestFields,
    small_balance_time_up,
    id: requestId,
    status: getRequestStatus(storedOrder),
    merchantInfo: { merchant_name },
    details,
    goodsDetail: details,
  }
}

/** Converts an order to the format that the app's order page expects. */
function toOrderDetailRecord(storedOrder: StoredDoorOrder, stage: OrderStage): DoorOrder {
  // The order page expects the products in `normList` instead of `googInfo`.
  const { googInfo, ...listFields } = toOrderListRecord(storedOrder, 'order')
  const isRequest = stage === 'request'
  return {
    ...listFields,
    id: isRequest ? storedOrder.requestId : storedOrder.id,
    status: isRequest ? getRequestStatus(storedOrder) : storedOrder.status,
    address_data: storedOrder.address_data,
    normList: getOrderLines(storedOrder).map(({ picture, ...product }) => ({
      ...product,
      good_img_thumbnail: picture,
    })),
    code_img_deposit: getQrCodePath(getPaymentPageUrl(storedOrder, paymentTypes.deposit)),
    code_img_small_balance: getQrCodePath(getPaymentPageUrl(storedOrder, paymentTypes.finalPayment)),
  }
}

/** Returns the URL of a payment page for use in a QR code. The part after "#" is a page path in the app. */
const getPaymentPageUrl = ({ id, shop }: StoredDoorOrder, paymentType: number) =>
  `https://qinghe.example/#/pages/doorDupplyChain/agentSell/orderPay?id=${id}&type=${paymentType}&merchant_id=${shop}`

/**
 * Returns the orders that a user has placed as a buyer or salesman, newest first. Request parameters can limit the
 * result to one brand (`pinpai`) or one supplier's shop. Trading companies send the id of their own shop, so ignore ids
 * that don't belong to a supplier.
 */
export function getUserOrders(
  me: Person,
  { merchant_message_id, pinpai }: Fields,
  role: 'buyer' | 'salesman' = 'buyer',
) {
  const supplierShopId = findDoorSupplier(merchant_message_id) ? merchant_message_id : 0
  const brandIds = getStoreBrands(pinpai, supplierShopId).map(({ id }) => id)
  return doorOrders
    .filter((order) => order[role] === me.id && (role === 'salesman' || !order.is_merchant))
    .filter((order) => !brandIds.length || brandIds.includes(order.brand))
    .map(simulateOrderProgress)
    .toSorted((first, second) => Number(second.create_time) - Number(first.create_time))
}

/** Whether an order belongs in a tab of the app's order list. The app identifies each tab by a status. */
function isOrderInTab(order: StoredDoorOrder, tabStatus: number) {
  const allOrders = 0
  const ordersToReview = 99
  if (tabStatus === allOrders) return true
  if (tabStatus === ordersToReview) return order.status === DoorState.finished && !Number(order.is_discuss)
  // The refund tab also shows accepted and refused refunds, which have higher statuses.
  if (tabStatus === DoorState.returning) return order.status >= DoorState.returning
  return order.status === tabStatus
}

/** Returns the buyers' reviews of a product. */
export function getDoorProductReviews(productId: number): DoorReview[] {
  const containsProduct = (order: StoredDoorOrder) =>
    order.lines.some(({ norm }) => findDoorVariant(norm)!.good_id === productId)
  const reviewedOrders = doorOrders.filter((order) => Number(order.is_discuss) && containsProduct(order))
  return reviewedOrders.map((order) => {
    // Reviewed orders in the sample data have no text, so use a default.
    const { discuss_content = '做工扎实，送来就能装。', discuss_img = '' } = order as {
      discuss_content?: string
      discuss_img?: string
    }
    return {
      user_nickname: findPersonById(order.buyer)?.record.user_nickname,
      discuss_time: formatTime(order.statusSince),
      good_name: findDoorProduct(productId)!.good_name,
      content: discuss_content,
      discuss_img,
    }
  })
}

/**
 * Creates the order that a user wants to place, without saving it. Returns an error message if the input is invalid.
 */
function createOrderOrError(fields: Fields, me: Person): StoredDoorOrder | string {
  const products = arrayOrEmpty<{ norm_id?: number; good_num?: number }>(parseJson(fields.goodsInfo))
  if (!products.length) return '请选择商品'
  const quantities = products.map(({ norm_id, good_num }): [number, number] => [Number(norm_id), Number(good_num)])
  const isInStock = ([variantId, quantity]: [number, number]) => {
    const variant = findDoorVariant(variantId)
    return variant && quantity >= 1 && quantity <= getVariantStock(variant)
  }
  if (!quantities.every(isInStock)) return '库存不足'

  const savedAddress = findAddress(me.id, fields.address_id)
  if (!savedAddress) return '请选择地址'

  const isSalesmanOrder = Number(fields.is_merchant) === 1
  const firstVariant = findDoorVariant(quantities[0]![0])!
  // The order belongs to the store where the user placed it, even if the product has another brand.
  const brandId = getStoreBrandId(fields.pinpai, findDoorProduct(firstVariant.good_id)!)
  const shop = findShopIdOfBrand(brandId)!
  if (isSalesmanOrder && !isStaffOfSupplier(me.id, 'salesmen', shop)) return '您不是这个供应商的销售员'

  const paymentPeriod = Number(fields.credit_time) || 0
  const customDeposit = isSalesmanOrder ? toCents(fields.is_allMoney) : undefined
  const amounts = calculateDoorOrderAmounts(createDoorOrderLines(quantities), paymentPeriod, customDeposit)
  if (toCents(amounts.deposit) > toCents(amounts.price)) return '订金不能超过订单金额'

  const { nickname, phone, address, detailed_address } = savedAddress
  const status = isSalesmanOrder ? DoorState.depositDue : DoorState.toReview
  return createDoorOrder(nextId(), brandId, status, 0, quantities, {
    requestId: nextId(),
    buyer: me.id,
    salesman: isSalesmanOrder ? me.id : undefined,
    is_merchant: Number(isSalesmanOrder),
    order_type: Number(fields.order_type) || getOrderTypeForSupplier(findDoorSupplier(shop)!.merchant_type),
    address_data: { nickname, phone, address, detailed_address },
    credit_time: paymentPeriod,
    ...amounts,
    statusSince: nowInSeconds(),
    create_time: nowInSeconds(),
    create_at: formatTime(nowInSeconds()),
    order_message: String(fields.order_message ?? fields.remarks ?? ''),
    order_message_img: String(fields.order_message_img ?? '')
      .split('|')
      .filter(Boolean),
    jiu: Number(!isSalesmanOrder),
  })
}

/** Saves a new order, and removes its products from the buyer's cart. */
function saveOrderAndRemoveCartLines(order: StoredDoorOrder) {
  doorOrders.push(order)
  for (const { norm: variantId } of order.lines) {
    const lineIndex = doorCart.findIndex((line) => line.personId === order.buyer && line.variantId === variantId)
    if (lineIndex >= 0) doorCart.splice(lineIndex, 1)
  }
  return order
}

/** Notifies the supplier's managers that a new order request is waiting for their review. */
function notifyManagersOfOrderRequest({ shop }: StoredDoorOrder) {
  const reviewPage = `/pages/doorDupplyChain/sellWood/shenhe?merchantId=${shop}`
  for (const managerId of findDoorSupplier(shop)!.managers) notifyUser(managerId, '有订单等你审核', reviewPage)
}

/** Saves the user's new order. The supplier has to review the order unless a salesman placed it. */
function placeDoorOrder(fields: Fields, me: Person) {
  const order = createOrderOrError(fields, me)
  if (typeof order === 'string') return refuse(order)
  saveOrderAndRemoveCartLines(order)
  if (!order.approved) notifyManagersOfOrderRequest(order)
  return ok({ door_order_id: order.requestId }, order.approved ? '下单成功' : '已提交，等待销售方审核')
}

/**
 * Whether a payment also places a new order. In the old version of the door mall, buyers send the products and pay the
 * deposit in one step, so there is no order id yet.
 */
function isMallPurchase({ goodsInfo, order_door_id, order_id }: Fields) {
  const isForExistingOrder = Boolean(order_door_id || order_id)
  return Boolean(goodsInfo) && !isForExistingOrder
}

/**
 * Creates an order from the old version of the door mall. Buyers can't choose a payment period there, so they always
 * have 30 days for the final payment.
 */
const createMallOrderOrError = (fields: Fields, me: Person) => createOrderOrError({ ...fields, credit_time: 30 }, me)

/**
 * Finds the order that a payment is for. The app sends the order's number, its id (`order_id`) or the id of its request
 * (`order_door_id`).
 */
function findOrderToPay({ order_number, order_door_id, order_id }: Fields) {
  if (order_number) return doorOrders.find((order) => order.approved && order.order_number === order_number)
  return order_door_id ? findDoorOrder(order_door_id, 'request') : findDoorOrder(order_id, 'order')
}

/**
 * Returns the type of payment that the user wants to make. Payment links don't contain a type, because they are always
 * for the next payment that is due.
 */
function getRequestedPaymentType({ payment_order }: Fields, { deposit_time }: StoredDoorOrder) {
  if (Number(payment_order)) return Number(payment_order)
  return isPaymentMade(deposit_time) ? paymentTypes.finalPayment : paymentTypes.deposit
}

/**
 * Whether the final payment includes the shipping fee. Only dealers pay both together, and only the dealers' payment
 * page sends an `openid`.
 */
const includesShippingFee = ({ openid }: Fields) => openid !== undefined

/** Returns the amount of a payment in cents, or an error message if the user can't make this payment. */
function getPaymentAmountOrError(fields: Fields, me: Person) {
  if (isMallPurchase(fields)) {
    const newOrder = createMallOrderOrError(fields, me)
    return typeof newOrder === 'string' ? newOrder : toCents(newOrder.deposit)
  }
  const order = findOrderToPay(fields)
  // Payment links contain the order number, and everybody who has the link may pay.
  const mayPay = order && (Boolean(fields.order_number) || canSeeOrder(order, me))
  if (!order?.approved || !mayPay) return '没有找到这个订单'
  const paymentType = getRequestedPaymentType(fields, order)
  const amountDue = getAmountDueInCents(order, paymentType, includesShippingFee(fields))
  return amountDue === 0 ? '这笔款不用付了' : amountDue
}

/**
 * Marks an order's payment as made, and returns the order's id. For a purchase in the old version of the door mall,
 * creates the order first.
 */
function updateOrderAfterPayment(fields: Fields, me: Person) {
  const isNewOrder = isMallPurchase(fields)
  const order = isNewOrder
    ? saveOrderAndRemoveCartLines({ ...(createMallOrderOrError(fields, me) as StoredDoorOrder), approved: true })
    : findOrderToPay(fields)!
  const paymentType = isNewOrder ? paymentTypes.deposit : getRequestedPaymentType(fields, order)
  const isFinalPayment = paymentType === paymentTypes.finalPayment

  if (paymentType === paymentTypes.deposit) {
    order.deposit_time = nowInSeconds()
    changeOrderStatus(order, DoorState.depositPaid)
  }
  if (isFinalPayment) order.small_balance_time = nowInSeconds()
  if (paymentType === paymentTypes.shippingFee || (isFinalPayment && includesShippingFee(fields))) {
    order.postage_time = nowInSeconds()
  }
  // Amounts of 0 need no payment, so mark them as paid.
  if (!toCents(order.small_balance)) order.small_balance_time ||= nowInSeconds()
  if (!toCents(order.postage)) order.postage_time ||= nowInSeconds()
  order.order_pay_way = Number(fields.type) === PayType.balance ? '余额' : '微信'
  return order.id
}

for (const supplierType of [1, 2, 3, 4, 5, 6, 7])
  registerOrderKind(getOrderTypeForSupplier(supplierType), {
    getPriceOrError: getPaymentAmountOrError,
    onPaid: updateOrderAfterPayment,
    getShopId: (fields) => findOrderToPay(fields)?.shop ?? fields.merchant_id,
  })

/** Marks an order as delivered. `signature` contains what the recipient entered when signing for the delivery. */
function confirmDelivery(order: StoredDoorOrder, signature: Partial<StoredDoorOrder> = {}) {
  const nextStatus = findStatusAfterDelivery(order)
  if (!nextStatus) return refuse('这个订单现在不能收货')
  Object.assign(order, signature)
  changeOrderStatus(order, nextStatus)
  // An order that is already fully paid is finished right away.
  simulateOrderProgress(order)
  return ok(null, '收货成功')
}

/** Wraps a handler so that only the order's buyer can call it. */
const requireOrderBuyer = (handler: (order: StoredDoorOrder, fields: Fields) => Reply<null, string>) =>
  requireLogin((fields, { me }) => {
    const order = findDoorOrder(fields.order_id ?? fields.id, 'order')
    return order?.buyer === me.id ? handler(order, fields) : refuse('没有找到这个订单')
  })

/** Whether the recipient signs for a freight order instead of a door order. The same API methods handle both. */
const isFreightDelivery = ({ type }: Fields) => Number(type) === 2

/** API methods for ordering doors. Buyers, salesmen and the suppliers' managers use them. */
export const doorOrderArea: Area = {
  payment: {
    doPayc: requireLogin((fields, { me }) => startPaymentInWeChatBrowser(me, OrderKind.doorsBySalesman, fields)),
    doPayKs(fields) {
      const order = findOrderToPay(fields)
      const payer = order && findPersonById(order.buyer)
      if (!payer) return refuse('没有找到这个订单')
      const { order_number } = fields
      const reply = startPayment(payer, Number(order.order_type), { order_number, type: PayType.inWeChat })
      return reply.code === 1 ? ok({ pay_info: reply.data as object }) : refuse(String(reply.msg))
    },
  },
  doorRepair: {
    checkUserStatus: requireLogin((_fields, { me }) =>
      ok({ auth: Number(doorOrders.some(({ buyer }) => buyer === me.id)) }),
    ),
  },
  door: {
    createOrder: requireLogin((fields, { me }) => placeDoorOrder(fields, me)),
    myCheckOrder: requireLogin((fields, { me }) => {
      const role = Number(fields.is_merchant) === 1 ? 'salesman' : 'buyer'
      // Once the deposit is paid, the app shows the order in the list of orders instead.
      const unpaidRequests = getUserOrders(me, fields, role).filter((order) => !isPaymentMade(order.deposit_time))
      return ok(unpaidRequests.map((order) => toOrderListRecord(order, 'request')))
    }),
    myOrder: requireLogin((fields, { me }) => {
      const tabStatus = Number(fields.status) || 0
      if (tabStatus === requestTabStatus) return ok([])
      const orders = getUserOrders(me, fields).filter((order) => order.approved && isOrderInTab(order, tabStatus))
      return ok(orders.map((order) => toOrderListRecord(order, 'order')))
    }),
    staffOrder: requireLogin((fields, { me }) => {
      const [depositTab, finalPaymentTab] = [1, 2]
      const tab = Number(fields.status) || 0
      const isInSalesmanTab = ({ deposit_time, small_balance_time }: StoredDoorOrder) => {
        if (tab === depositTab) return !deposit_time
        return tab === finalPaymentTab ? deposit_time && !small_balance_time : true
      }
      const phone = String(fields.phone ?? '').trim()
      const orders = getUserOrders(me, fields, 'salesman')
        .filter((order) => String(order.address_data.phone).includes(phone))
        .filter(isInSalesmanTab)
      return ok(orders.map((order) => toOrderListRecord(order, 'order')))
    }),
    orderDetail: requireLogin(({ id, type }, { me }) => {
      const stage: OrderStage = Number(type) === 1 ? 'request' : 'order'
      const order = findDoorOrder(id, stage)
      return order && canSeeOrder(order, me) ? ok(toOrderDetailRecord(order, stage)) : refuse('没有找到这个订单')
    }),
    orderChangeStatus: requireOrderBuyer((order, { status }) =>
      Number(status) === findStatusAfterDelivery(order) ? confirmDelivery(order) : refuse('这个订单现在不能收货'),
    ),
    sendShouhuoMsg: requireLogin((fields, context) => {
      if (isFreightDelivery(fields)) return sendFreightSigningCode(fields, context.me)
      return requireOrderBuyer((order) => sendSmsCode(order.address_data.phone))(fields, context)
    }),
    jiuOrderEnd: requireLogin((fields, context) => {
      if (isFreightDelivery(fields)) return signForFreight(fields, context.me)
      return requireOrderBuyer((order, { code, get_address, get_message, get_img }) => {
        if (!redeemSmsCode(order.address_data.phone, code)) return refuse('验证码不对')
        return confirmDelivery(order, { get_address, get_message, get_img } as Partial<StoredDoorOrder>)
      })(fields, context)
    }),
    refundApply: requireOrderBuyer((order, { refund_remarks, refund_img }) => {
      if (![DoorState.sent, DoorState.reservedSent].includes(order.status)) return refuse('这个订单现在不能退')
      Object.assign(order, { refund_remarks, refund_img })
      changeOrderStatus(order, DoorState.returning)
      return ok(null, '已提交，等待销售方处理')
    }),
    discussOrder: requireOrderBuyer((order, { discuss_content, discuss_img }) => {
      if (order.status !== DoorState.finished || Number(order.is_discuss)) return refuse('这个订单不能评价')
      Object.assign(order, { discuss_content, discuss_img, is_discuss: 1 })
      return ok(null, '评价成功')
    }),

    changeOrderDeposit: requireLogin(({ id, deposit }, { me }) => {
      const order = findDoorOrder(id, 'order')
      if (order?.salesman !== me.id || Number(order.deposit_time)) return refuse('订金不能改了')
      const depositInCents = toCents(deposit)
      if (depositInCents <= 0) return refuse('请设置订金')
      const finalPaymentInCents = toCents(order.order_price) - depositInCents
      if (finalPaymentInCents < 0) return refuse('订金不能超过订单金额')
      order.deposit = order.use_deposit = toYuan(depositInCents)
      order.small_balance = order.use_small_balance = toYuan(finalPaymentInCents)
      return ok(null, '修改成功')
    }),
    changeOrderSmall: requireLogin(({ id, small_balance, small_img }, { me }) => {
      const order = findDoorOrder(id, 'order')
      if (order?.salesman !== me.id || Number(order.small_balance_time)) return refuse('尾款不能改了')
      const finalPaymentInCents = toCents(small_balance)
      if (finalPaymentInCents <= 0) return refuse('请设置尾款')
      order.small_balance = order.use_small_balance = toYuan(finalPaymentInCents)
      order.order_price = order.use_price = toYuan(toCents(order.deposit) + finalPaymentInCents)
      order.small_img = String(small_img ?? '')
      return ok(null, '修改成功')
    }),
    endSelfOrder: requireLogin(({ id }, { me }) => {
      const order = findDoorOrder(id, 'order')
      if (order?.salesman !== me.id || !Number(order.deposit_time)) return refuse('这个订单还不能完成')
      if (!isOrderFullyPaid(order)) return refuse('还有尾款没付')
      order.small_balance_time ||= nowInSeconds()
      order.postage_time ||= nowInSeconds()
      changeOrderStatus(order, DoorState.finished)
      return ok(null, '已完成')
    }),

    checkOrderList: requireLogin(({ merchant_message_id, page }, { me }) => {
      if (!isStaffOfSupplier(me.id, 'managers', merchant_message_id)) return refuse('您不是这个供应商的管理人员')
      const dealerOrders = doorOrders.filter(
        (order) => order.shop === Number(merchant_message_id) && !order.is_merchant,
      )
      const requests = dealerOrders.toReversed().map((order) => toOrderListRecord(order, 'request'))
      return ok(paginate(requests, page))
    }),
    checkOrderDetail: requireLogin(({ id }, { me }) => {
      const order = findDoorOrder(id, 'request')
      if (!order || !isStaffOfSupplier(me.id, 'managers', order.shop)) return refuse('没有找到这个订单')
      return ok({ ...toOrderListRecord(order, 'request'), address_data: order.address_data })
    }),
    merchantAddress: requireLogin(({ merchant_message_id }) =>
      ok((findDoorSupplier(merchant_message_id)?.shippingAddresses ?? []).map((address) => ({ address }))),
    ),
    updateCheckOrder: requireLogin((fields, { me }) => {
      const order = findDoorOrder(fields.id, 'request')
      if (!order || !isStaffOfSupplier(me.id, 'managers', order.shop)) return refuse('没有找到这个订单')
      if (Number(order.deposit_time)) return refuse('订金已经付了，不能再改')
      const use_price = toYuan(toCents(fields.use_price))
      const use_deposit = toYuan(toCents(fields.use_deposit))
      const use_small_balance = toYuan(toCents(fields.use_small_balance))
      const use_postage = toYuan(toCents(fields.use_postage))
      const { merchant_address, wuliuyunshu, merchant_check_img } = fields
      approveRequestAndNotifyBuyer(order, {
        merchant_address,
        wuliuyunshu,
        merchant_check_img,
        use_price,
        use_deposit,
        use_small_balance,
        use_postage,
        order_price: use_price,
        deposit: use_deposit,
        small_balance: use_small_balance,
        postage: use_postage,
        credit_time: Number(fields.credit_time) || 0,
      })
      return ok(null, '审核通过')
    }),
  },
}
