import { randomUUID } from 'node:crypto'
import { ServiceOrderStatus } from '../src/areas/city/housekeeping/serviceOrderStatus.ts'
import { toCents, toYuan } from '../src/common/money.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { OrderState } from '../src/records/orderState.ts'
import { PayType } from '../src/records/payType.ts'
import { ok, refuse, type Fields, type Reply } from './area.ts'
import { chipSales } from './data/chipSales.ts'
import { takeBackCommission } from './data/commissions.ts'
import { restoreCardsAfterRefund, storedCards } from './data/coupons.ts'
import { createSampleServiceOrders } from './data/housekeeping.ts'
import { notifyUser, notifyAboutPayment } from './data/notices.ts'
import { createSampleOrders, addOrder, findOrderById, type Order } from './data/orders.ts'
import { findPersonById, type Person } from './data/people.ts'
import { createSamplePayments } from './data/samplePayments.ts'
import { recordMemberSpending } from './data/shopMembers.ts'
import { findShopById } from './data/shops.ts'
import { isTalentPortalToken } from './sessions.ts'
import { nowInSeconds, table } from './tables.ts'

/** How users pay for one kind of order, and what happens after the payment. */
interface PayableOrderKind {
  /** Returns the price in cents, or an error message if the order can't be paid. */
  getPriceOrError(fields: Fields, me: Person): number | string
  /** Creates or updates the order after the payment, and returns the order's ID. */
  onPaid(fields: Fields, me: Person, cents: number): number
  /** Returns the ID of the shop that receives the money. By default, this is the shop in the order. */
  getShopId?(fields: Fields): unknown
  /** Returns the person who receives the money if no shop does, such as a driver. */
  findPayee?(fields: Fields): Payee | undefined
  /** Returns the amount in cents that the city adds to the payment if the buyer uses a city voucher. */
  getSubsidy?(fields: Fields, me: Person): number
}

/** Somebody without a shop who receives money, such as a driver. */
export interface Payee {
  id: number
  /** Name on the buyer's bill. */
  name: string
  /** Page that shows the payee's income. */
  page: string
}

/** The kinds of orders that users can pay for, keyed by `order_type`. */
const orderKinds = new Map<number, PayableOrderKind>()

/** Returns the default behaviour of a kind of order: the app sends the price, and the payment creates an order. */
const createDefaultOrderKind = (orderType: number): PayableOrderKind => ({
  getPriceOrError({ money }) {
    const priceInCents = toCents(money)
    return priceInCents === 0 ? '金额不对' : priceInCents
  },
  onPaid: ({ merchant_id }, me, cents) =>
    addOrder(me.id, { order_type: orderType as OrderKind, cents, shopId: Number(merchant_id) }),
})

/**
 * Lets users pay for orders with this `order_type`. Pass functions to replace parts of the default behaviour:
 *
 *     registerOrderKind(OrderKind.storedCard)
 *     registerOrderKind(OrderKind.ticket, {
 *       getPriceOrError: ({ id }) => getTicketPrice(id),
 *       onPaid: ({ id }, me) => createTicket(id, me),
 *     })
 */
export function registerOrderKind(orderType: number, customBehaviour: Partial<PayableOrderKind> = {}) {
  orderKinds.set(orderType, { ...createDefaultOrderKind(orderType), ...customBehaviour })
}

// Some payment requests contain no `order_type`. `getImpliedOrderKind` recognizes these kinds of orders by other
// fields, and the local server gives them the negative numbers below.

/** Fee for an order that was placed earlier, such as a freight order. */
export const orderFeeKind = -1
/** Beef order that was placed earlier. The request contains the order number and `niu_ka`. */
export const beefOrderKind = -2
/** Cattle sold by chip number. Anybody who has the order number may pay, even without signing in. */
export const chipSaleKind = -3
/** Campus card top-up through the payment page of the card system. The request contains `school_type`. */
export const campusCardTopUpKind = -4
/** Tuition fee for the one school with its own payment API. The request contains `jlb`. */
export const jlbSchoolFeeKind = -5

/** Whether a payment request is for a beef order, which the app marks with `niu_ka: 1`. */
export const isBeefOrderPayment = ({ niu_ka, orderid }: Fields) => Number(niu_ka) === 1 && Boolean(orderid)

/** Payment type for stored-value cards. The app never sends it, because these payments have a separate API method. */
const storedCardPayType = 6
const paymentMethodNames: Record<number, string> = {
  [PayType.weChat]: '微信',
  [PayType.alipay]: '支付宝',
  [PayType.inWeChat]: '微信',
  [PayType.balance]: '余额',
  [PayType.talentWallet]: '人才钱包',
  [storedCardPayType]: '臻享卡',
}

/** Returns the payment method for display, such as 余额 (balance). The default is WeChat. */
export function getPaymentMethodName({ fields }: Pick<Payment, 'fields'>) {
  return paymentMethodNames[Number(fields.type)] ?? '微信'
}

export interface Payment {
  /** ID that WeChat and Alipay use for the payment. */
  code: string
  personId: number
  orderType: number
  /** Parameters of the payment request. */
  fields: Fields
  cents: number
  /** Unix time, or 0 if the payment hasn't been completed. */
  paidAt: number
  refundedAt?: number
  orderId: number
  /** The shop that received the money, or 0 if no shop did. */
  shopId: number
  payee?: Payee
  /** The stored-value cards that the buyer used, and the amount paid with each. */
  cards?: { card_no: string; cents: number }[]
  /** Amount in cents that the city added because the buyer used a city voucher. */
  subsidy: number
  /** ID of the mock payment sheet in which the user paid. Prevents a second payment in the same sheet. */
  sheetId?: string
}

/** Returns the ID of the shop that sold an order, or 0 if there is no shop. */
function getSellingShopId(order: Order | undefined) {
  // Despite its name, `merchant_message_id` contains the whole shop, or an empty string if there is none.
  const shop = order?.merchant_message_id || {}
  return Number(shop.id) || 0
}

const toUnixTime = (time: unknown) => new Date(String(time)).getTime() / 1000
const halfAnHour = 30 * 60
const oneDay = 24 * 3600

/** All payments, including those that users haven't completed yet. Starts with the payments for the sample orders. */
export const payments = table('payments', (): Payment[] => [
  ...createSampleOrders()
    .filter((order) => order.order_pay_way)
    .map((order) => ({
      code: `order-${order.id}`,
      personId: order.user_id,
      orderType: order.order_type,
      fields: {
        type: order.order_pay_way === paymentMethodNames[PayType.balance] ? PayType.balance : PayType.weChat,
      },
      cents: toCents(order.now_money),
      paidAt: toUnixTime(order.update_time),
      refundedAt: order.status === OrderState.refunded ? toUnixTime(order.update_time) + halfAnHour : undefined,
      orderId: order.id,
      shopId: getSellingShopId(order),
      subsidy: 0,
    })),
  ...createSamplePayments(),
  ...createSampleServiceOrders()
    .filter(({ status }) => status > ServiceOrderStatus.unpaid)
    .map((order) => ({
      code: `service-${order.id}`,
      personId: order.user_id,
      orderType: OrderKind.housekeeping,
      fields: { type: PayType.weChat },
      cents: toCents(order.price),
      paidAt: toUnixTime(order.create_time),
      // Housekeeping orders can't be refunded on the day of the payment.
      refundedAt: order.status === ServiceOrderStatus.refunded ? toUnixTime(order.create_time) + oneDay : undefined,
      orderId: order.id,
      shopId: order.merchant_id,
      subsidy: 0,
    })),
])

/** The users' wallets in the talent portal, with balances in cents. */
export const talentWallets = table('talentWallets', () => [{ user_id: 101, cents: 50_000 }])

const findTalentWallet = (personId: number) => talentWallets.find(({ user_id }) => user_id === personId)

/** Account for payments by people who aren't signed in to the app. Only WeChat knows who they are. */
export const guest: Person = { id: 0, mobile: '', password: '', payPassword: '', cents: 0, record: {} }
const orderKindsForGuests: number[] = [OrderKind.scanToPay, chipSaleKind]

/**
 * Starts a payment with the method in `fields.type`. Payments from the balance or the talent wallet are completed at
 * once. For WeChat and Alipay, the reply contains the parameters for opening the payment app.
 */
export function startPayment(me: Person, orderType: number, fields: Fields, password?: unknown): Reply {
  const payment = createPaymentOrError(me, orderType, fields)
  if (typeof payment === 'string') return refuse(payment)

  const payType = Number(fields.type)
  if (payType === PayType.balance) return payFromBalance(me, payment, password)
  if (payType === PayType.talentWallet) {
    return isTalentPortalToken(fields.token) ? payFromTalentWallet(me, payment) : refuse('请先登录人才服务平台')
  }
  const usesPaymentApp = [PayType.weChat, PayType.alipay, PayType.inWeChat].includes(payType)
  if (!usesPaymentApp) return refuse('这种付款方式还没有开放')

  payments.push(payment)
  if (payType === PayType.alipay) return ok(`out_trade_no=${payment.code}&total_amount=${payment.cents / 100}`)
  return ok({
    appid: 'wx_local_town',
    partnerid: '1900000109',
    prepayid: payment.code,
    package: 'Sign=WXPay',
    noncestr: randomUUID().replaceAll('-', ''),
    timestamp: String(nowInSeconds()),
    sign: 'local',
  })
}

/**
 * Starts a payment in WeChat's built-in browser. The reply contains the parameters that the browser needs. WeChat only
 * accepts the payment if the app has sent the payer's `openid`.
 */
export function startPaymentInWeChatBrowser(me: Person, orderType: number, { openid, ...fields }: Fields) {
  if (!openid) return refuse('没有收到微信授权')
  const { code, msg, data } = startPayment(me, orderType, fields)
  if (code !== 1) return refuse(String(msg))
  const { appid, noncestr, timestamp, prepayid } = data as Record<string, string>
  const payment = { appId: appid, nonceStr: noncestr, timeStamp: timestamp, package: `prepay_id=${prepayid}` }
  return ok({ pay_info: { ...payment, signType: 'RSA', paySign: 'local' } })
}

/** Creates a payment that isn't completed yet. Returns an error message instead if the order can't be paid. */
function createPaymentOrError(me: Person, orderType: number, fields: Fields): Payment | string {
  const priceOrError = orderKinds.get(orderType)?.getPriceOrError(fields, me) ?? '这种订单还不能付款'
  if (typeof priceOrError === 'string') return priceOrError
  if (!Number.isInteger(priceOrError) || priceOrError < 0) return '金额不对'
  return {
    code: randomUUID(),
    personId: me.id,
    orderType,
    fields,
    cents: priceOrError,
    paidAt: 0,
    orderId: 0,
    shopId: 0,
    subsidy: 0,
  }
}

function payFromBalance(me: Person, payment: Payment, password: unknown): Reply {
  if (!me.payPassword) return refuse('请先设置支付密码')
  if (me.payPassword !== String(password)) return refuse('支付密码不对')
  if (me.cents < payment.cents) return refuse('余额不足')
  me.cents -= payment.cents
  payments.push(payment)
  return completePayment(payment)
}

/**
 * Refunds all payments for an order. Also returns the coupons and pickup cards that the buyer used, and takes back the
 * commission for the order.
 */
export function refundOrder(orderId: number) {
  const refundablePayments = payments.filter(
    (payment) => payment.orderId === orderId && payment.paidAt && !payment.refundedAt,
  )
  for (const payment of refundablePayments) refundPayment(payment)
  restoreCardsAfterRefund(orderId)
  takeBackCommission(orderId)
}

/** Returns the money to the account or the cards that it came from, and notifies the buyer. */
function refundPayment(payment: Payment) {
  const { personId, shopId, cents, cards: cardPayments = [] } = payment
  payment.refundedAt = nowInSeconds()
  recordMemberSpending(personId, shopId, -cents)
  const account = findChargedAccount(payment)
  if (account) account.cents += cents
  for (const cardPayment of cardPayments) {
    const card = storedCards.find(({ card_no }) => card_no === cardPayment.card_no)!
    card.cents += cardPayment.cents
  }
  notifyAboutPayment(personId, `退款 ${toYuan(cents)} 元`, getBuyerBillUrl(payment))
}

/** Finds the account balance or talent wallet that paid. Returns undefined for other payment methods. */
function findChargedAccount({ personId, fields }: Payment): { cents: number } | undefined {
  const payType = Number(fields.type)
  if (payType === PayType.talentWallet) return findTalentWallet(personId)
  if (payType === PayType.balance) return findPersonById(personId)
  return undefined
}

/** Pays for a shop's products with the selected stored-value cards. Uses up each card before charging the next one. */
export function payFromStoredCards(me: Person, fields: Fields, cardNumbers: unknown[]): Reply {
  const payment = createPaymentOrError(me, OrderKind.goods, { ...fields, type: storedCardPayType })
  if (typeof payment === 'string') return refuse(payment)
  const cards = storedCards.filter((card) => card.user_id === me.id && !card.over && cardNumbers.includes(card.card_no))
  const availableCents = cards.reduce((sum, card) => sum + card.cents, 0)
  if (availableCents < payment.cents) return refuse('卡余额不足')

  let unpaidCents = payment.cents
  payment.cards = cards.map((card) => {
    const cents = Math.min(card.cents, unpaidCents)
    card.cents -= cents
    unpaidCents -= cents
    return { card_no: card.card_no, cents }
  })
  payments.push(payment)
  return completePayment(payment)
}

/** Pays a shop from the talent wallet, after the user has chosen the shop or the shop has scanned the user's code. */
export function payShopFromTalentWallet(me: Person, shopId: unknown, amount: unknown): Reply {
  const fields = { type: PayType.talentWallet, merchant_id: shopId, money: amount }
  const paymentOrError = createPaymentOrError(me, OrderKind.scanToPay, fields)
  if (typeof paymentOrError === 'string') return refuse(paymentOrError)
  return payFromTalentWallet(me, paymentOrError)
}

function payFromTalentWallet(me: Person, payment: Payment): Reply {
  const wallet = findTalentWallet(me.id)
  if (!wallet || wallet.cents < payment.cents) return refuse('人才钱包余额不足')
  wallet.cents -= payment.cents
  payments.push(payment)
  return completePayment(payment)
}

/** Returns the bill ID of a payment, which is its position in `payments`, starting at 1. */
export const getBillId = (payment: Payment) => payments.indexOf(payment) + 1

const getBuyerBillUrl = (payment: Payment) => `/pages/my/check/check_detail?id=${getBillId(payment)}`

const soldOrderPage = '/pages/appmerchant/index/order/Order-details'
/** Notifications for new orders that a shop must process, keyed by the kind of order. */
const newOrderNotifications: Record<number, { title: string; page: string }> = {
  [OrderKind.goods]: { title: '有新订单', page: soldOrderPage },
  [OrderKind.coupon]: { title: '卖出一张券', page: soldOrderPage },
  [OrderKind.meal]: { title: '有人订餐', page: soldOrderPage },
  [OrderKind.homestay]: { title: '有人订房', page: soldOrderPage },
  [OrderKind.takeaway]: { title: '有新的外卖订单', page: '/pages/wmall/shopper/order_detail/order_detail' },
  [OrderKind.express]: { title: '有新订单', page: soldOrderPage },
}

/**
 * Notifies a shop's owner of a new order. If the shop doesn't have to process this kind of order, the notification is
 * about the payment instead. Omit `payment` if the order was free.
 */
export function notifySellerAboutOrder(shopId: number, order: Order | undefined, payment?: Payment) {
  const ownerId = findShopById(shopId)?.user_id
  const newOrderNotification = order && newOrderNotifications[order.order_type]
  if (newOrderNotification) {
    const { title, page } = newOrderNotification
    notifyUser(ownerId, title, `${page}?id=${order.id}`)
  } else if (payment) {
    const receivedCents = payment.cents + payment.subsidy
    const billPage = '/pages/appmerchant/index/purchaseVoucher/billingDetails2'
    notifyAboutPayment(ownerId, `收款 ${toYuan(receivedCents)} 元`, `${billPage}?id=${getBillId(payment)}`)
  }
}

/** Marks a payment as paid, creates or updates its order, and notifies everybody involved. */
function completePayment(payment: Payment): Reply {
  const me = payment.personId ? findPersonById(payment.personId) : guest
  if (!me) return refuse('账号已注销')
  if (payment.paidAt) return refuse('订单已支付')
  payment.paidAt = nowInSeconds()

  const orderKind = orderKinds.get(payment.orderType)!
  payment.subsidy = orderKind.getSubsidy?.(payment.fields, me) ?? 0
  payment.orderId = orderKind.onPaid(payment.fields, me, payment.cents)
  const order = findOrderById(payment.orderId)
  payment.shopId = orderKind.getShopId ? Number(orderKind.getShopId(payment.fields)) : getSellingShopId(order)
  if (order) order.order_pay_way = getPaymentMethodName(payment)

  recordMemberSpending(me.id, payment.shopId, payment.cents)
  notifyAboutPayment(me.id, `付款成功 ${toYuan(payment.cents)} 元`, getBuyerBillUrl(payment))
  notifySellerAboutOrder(payment.shopId, order, payment)
  const payee = orderKind.findPayee?.(payment.fields)
  if (payee) transferToPayee(payment, payee)
  return createPaymentSuccessReply(payment)
}

/** Adds a payment to the balance of a person without a shop, such as a driver, and notifies the person. */
function transferToPayee(payment: Payment, payee: Payee) {
  payment.payee = payee
  const person = findPersonById(payee.id)
  if (person) person.cents += payment.cents
  notifyAboutPayment(payee.id, `收款 ${toYuan(payment.cents)} 元`, payee.page)
}

const createPaymentSuccessReply = ({ orderId, cents }: Payment) =>
  ok({ order_id: orderId, money: toYuan(cents) }, '支付成功')

/** Returns the kind of order for a payment request without `order_type`. */
function getImpliedOrderKind(fields: Fields) {
  // Only door orders have these fields. `payment_order` is 1 for the deposit, for example.
  if (fields.payment_order || fields.order_number) return OrderKind.doorsBySalesman
  if (isBeefOrderPayment(fields)) return beefOrderKind
  if (fields.school_type) return campusCardTopUpKind
  if (fields.jlb) return jlbSchoolFeeKind
  if (chipSales.some(({ id }) => id === Number(fields.orderid))) return chipSaleKind
  return fields.orderid ? orderFeeKind : OrderKind.scanToPay
}

/**
 * Returns the payment that the user makes in a payment app, or an error reply. WeChat and Alipay send the code that
 * `startPayment` has given to the payment. The WeChat mini program sends the order instead of a code, so this function
 * creates the payment.
 */
function getExternalPaymentOrError(fields: Fields, me: Person | undefined): Payment | Reply {
  const code = fields.prepayid ?? fields.out_trade_no
  const preparedPayment = payments.find((payment) => payment.code === code)
  if (preparedPayment) return findUnpayableOrderError(preparedPayment) ?? preparedPayment

  const orderType = Number(fields.order_type ?? getImpliedOrderKind(fields))
  // A guest's request may contain an expired login token, which the app adds to each request.
  const canPayAsGuest = orderKindsForGuests.includes(orderType)
  const payer = me ?? (canPayAsGuest ? guest : undefined)
  if (!payer) return refuse('token不能为空', 401)
  const paymentOrError = createPaymentOrError(payer, orderType, fields)
  return typeof paymentOrError === 'string' ? refuse(paymentOrError) : paymentOrError
}

const isErrorReply = (paymentOrError: Payment | Reply): paymentOrError is Reply => 'msg' in paymentOrError

/**
 * Returns an error reply if an order can no longer be paid, for example because the user has paid for it in another
 * browser tab. Ignores completed payments, because `completePayment` refuses these itself.
 */
function findUnpayableOrderError({ personId, orderType, fields, paidAt }: Payment): Reply | undefined {
  const payer = findPersonById(personId) ?? guest
  // Creating the same payment again fails if the order can no longer be paid.
  const paymentOrError = createPaymentOrError(payer, orderType, fields)
  const isCompleted = paidAt > 0
  if (isCompleted || typeof paymentOrError !== 'string') return undefined
  return refuse(paymentOrError)
}

/** Returns a reply with the amount in yuan that the payment app shows before the user pays. */
export function getExternalPaymentAmount(fields: Fields, me: Person | undefined): Reply {
  const paymentOrError = getExternalPaymentOrError(fields, me)
  return isErrorReply(paymentOrError) ? paymentOrError : ok(toYuan(paymentOrError.cents))
}

/** Completes a payment that the user has confirmed in a payment app. */
export function completeExternalPayment({ sheet_id, ...fields }: Fields, me: Person | undefined): Reply {
  // If the first response was lost, the user may have tapped the payment button again. Don't charge the user twice.
  const earlierPayment = sheet_id && payments.find(({ sheetId }) => sheetId === sheet_id)
  if (earlierPayment) return createPaymentSuccessReply(earlierPayment)

  const payment = getExternalPaymentOrError(fields, me)
  if (isErrorReply(payment)) return payment
  const isNewPayment = !payments.includes(payment)
  if (isNewPayment) payments.push(payment)
  const reply = completePayment(payment)
  const isSuccess = reply.code === 1
  if (isSuccess) payment.sheetId = sheet_id
  return reply
}
