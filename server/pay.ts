import { randomUUID } from 'node:crypto'
import { ok, refuse, type Fields, type Reply } from './area.ts'
import { nowInSeconds, table } from './tables.ts'
import { isPortalToken } from './sessions.ts'
import { takeBackCommission } from './data/commissions.ts'
import { restoreCards, storedCards } from './data/coupons.ts'
import { firstServiceOrders } from './data/housekeeping.ts'
import { notify, notifyAboutPayment } from './data/notices.ts'
import { createSampleOrders, addOrder, findOrderById, type Order } from './data/orders.ts'
import { findPersonById, type Person } from './data/people.ts'
import { addSpending } from './data/shopMembers.ts'
import { findShopById } from './data/shops.ts'
import { createSamplePayments } from './data/takings.ts'
import { toCents, toYuan } from '../src/common/money.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { OrderState } from '../src/records/orderState.ts'
import { PayType } from '../src/records/payType.ts'

/** A kind of order that can be paid. */
interface Payable {
  /** What it costs, in cents, or why it can't be paid. */
  price(fields: Fields, me: Person): number | string
  /** The money has arrived: the order is paid from now on. Gives back its id. */
  paid(fields: Fields, me: Person, cents: number): number
  /** Which shop gets the money, where no order says so. */
  shop?(fields: Fields): unknown
  /** Who gets the money himself, as he has no shop. */
  payee?(fields: Fields): Payee | undefined
  /** What the city adds to it for a voucher, in cents. */
  subsidy?(fields: Fields, me: Person): number
}

export interface Payee {
  id: number
  /** Under which he works. */
  name: string
  /** Where he sees what he was paid. */
  page: string
}

const kinds = new Map<number, Payable>()

/** Costs what the app says, and then stands among the buyer's orders. */
const simple = (kind: number): Payable => ({
  price: ({ money }) => toCents(money) || '金额不对',
  paid: ({ merchant_id }, me, cents) =>
    addOrder(me.id, { order_type: kind as OrderKind, cents, shopId: Number(merchant_id) }),
})

/**
 * Makes orders payable, by their `order_type`. An area registers its kinds when it is loaded; the second one
 * prices its orders itself, and says what the buyer gets:
 *
 *     payable(OrderKind.storedCard)
 *     payable(OrderKind.ticket, { price: ({ id }) => ticketPrice(id), paid: ({ id }, me) => giveTicket(id, me) })
 */
export const registerOrderKind = (orderType: number, kind: Partial<Payable> = {}) =>
  void kinds.set(orderType, { ...simple(orderType), ...kind })

/** Fees of orders that were placed elsewhere, such as freight. */
export const orderFeeKind = -1
/** Beef that was ordered before: no kind is named, but the number of its order, with a mark. */
export const beefOrderKind = -2
/** Animals sold by their chips: by the number alone, and whoever has it may pay, without being signed in, too. */
export const chipSaleKind = -3
/** Money for a pupil's card that goes through the card systems' own cashier: told by its `school_type`. */
export const campusCardTopUpKind = -4
/** Fees of the one school that has them to itself: told by their mark. */
export const jlbSchoolFeeKind = -5
/** Numbers of animals sold by their chips begin here, beyond all fees. */
export const firstChipSaleId = 1_500_001
export const isBeefOrder = ({ niu_ka, orderid }: Fields) => Number(niu_ka) === 1 && Boolean(orderid)

/** Paying with stored cards: only goods of a shop, by a request of their own. */
const fromCards = 6
const ways: Record<number, string> = { 1: '微信', 2: '支付宝', 3: '微信', 4: '余额', 5: '人才钱包', 6: '臻享卡' }
/** How a payment was made, in a word. */
export const getPaymentMethodName = ({ fields }: Pick<Payment, 'fields'>) => ways[Number(fields.type)] ?? '微信'

export interface Payment {
  /** Names the payment to the payment apps. */
  code: string
  personId: number
  orderType: number
  fields: Fields
  cents: number
  /** 0 until it is paid. */
  paidAt: number
  refundedAt?: number
  orderId: number
  /** Who got the money; 0: no merchant. */
  shopId: number
  payee?: Payee
  /** What each stored card has paid of it. */
  cards?: { card_no: string; cents: number }[]
  /** What the city added to it for a voucher, in cents. */
  subsidy: number
  /** On which sheet of a payment app it was paid. */
  sheetId?: string
}

const sellerOf = (order: Order | undefined) => Number((order?.merchant_message_id || {}).id) || 0

const secondsOf = (time: unknown) => new Date(String(time)).getTime() / 1000

/** All payments, also those that were only prepared; the orders that stand there from the beginning were paid, too. */
export const payments = table('payments', (): Payment[] => [
  ...createSampleOrders()
    .filter((order) => order.order_pay_way)
    .map((order) => ({
      code: `order-${order.id}`,
      personId: order.user_id,
      orderType: order.order_type,
      fields: { type: order.order_pay_way === ways[PayType.balance] ? PayType.balance : PayType.weChat },
      cents: toCents(order.now_money),
      paidAt: secondsOf(order.update_time),
      refundedAt: order.status === OrderState.refunded ? secondsOf(order.update_time) + 1800 : undefined,
      orderId: order.id,
      shopId: sellerOf(order),
      subsidy: 0,
    })),
  ...createSamplePayments(),
  // Money for help in the house can be given back from the next day on.
  ...firstServiceOrders()
    .filter(({ status }) => status > 1)
    .map((order) => ({
      code: `service-${order.id}`,
      personId: order.user_id,
      orderType: OrderKind.housekeeping,
      fields: { type: PayType.weChat },
      cents: toCents(order.price),
      paidAt: secondsOf(order.create_time),
      refundedAt: order.status === 8 ? secondsOf(order.create_time) + 86_400 : undefined,
      orderId: order.id,
      shopId: order.merchant_id,
      subsidy: 0,
    })),
])

/** What people have in their talent wallets, in cents. */
export const talentWallets = table('talentWallets', () => [{ user_id: 101, cents: 50_000 }])
const walletOf = (personId: number) => talentWallets.find(({ user_id }) => user_id === personId)

/** Pays a shop by its code without being signed in: WeChat knows who it is. */
export const guest: Person = { id: 0, mobile: '', password: '', payPassword: '', cents: 0, record: {} }
const forGuests: number[] = [OrderKind.scanToPay, chipSaleKind]

/**
 * Pays an order the way that `fields.type` says. For WeChat and Alipay it is only prepared, and they take the money;
 * from the balance and the talent wallet it is taken at once.
 */
export function pay(me: Person, orderType: number, fields: Fields, password?: unknown): Reply {
  const payment = prepare(me, orderType, fields)
  if (typeof payment === 'string') return refuse(payment)
  const method = Number(fields.type)
  if (method === PayType.balance) return payFromBalance(me, payment, password)
  if (method === PayType.talentWallet)
    return isPortalToken(fields.token) ? payFromWallet(me, payment) : refuse('请先登录人才服务平台')
  if (![PayType.weChat, PayType.alipay, PayType.inWeChat].includes(method)) return refuse('这种付款方式还没有开放')
  payments.push(payment)
  if (method === PayType.alipay) return ok(`out_trade_no=${payment.code}&total_amount=${payment.cents / 100}`)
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

function prepare(me: Person, orderType: number, fields: Fields): Payment | string {
  const price = kinds.get(orderType)?.price(fields, me) ?? '这种订单还不能付款'
  if (typeof price === 'string') return price
  if (!Number.isInteger(price) || price < 0) return '金额不对'
  return {
    code: randomUUID(),
    personId: me.id,
    orderType,
    fields,
    cents: price,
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
  return settle(payment)
}

/** Gives the buyer back all that he has paid for an order, to where it came from, and the coupons that he has used. */
export function refundOrder(orderId: number) {
  for (const payment of payments.filter((one) => one.orderId === orderId && one.paidAt && !one.refundedAt)) {
    const { personId, cents, fields, cards = [] } = payment
    payment.refundedAt = nowInSeconds()
    addSpending(personId, payment.shopId, -cents)
    const type = Number(fields.type)
    const purse =
      type === PayType.talentWallet
        ? walletOf(personId)
        : type === PayType.balance
          ? findPersonById(personId)
          : undefined
    if (purse) purse.cents += cents
    for (const part of cards) storedCards.find(({ card_no }) => card_no === part.card_no)!.cents += part.cents
    notifyAboutPayment(personId, `退款 ${toYuan(cents)} 元`, `/pages/my/check/check_detail?id=${getBillId(payment)}`)
  }
  restoreCards(orderId)
  takeBackCommission(orderId)
}

/** Pays goods of a shop with the stored cards that the buyer has chosen, one after the other. */
export function payFromCards(me: Person, fields: Fields, chosen: string[]): Reply {
  const payment = prepare(me, OrderKind.goods, { ...fields, type: fromCards })
  if (typeof payment === 'string') return refuse(payment)
  const cards = storedCards.filter((one) => one.user_id === me.id && !one.over && chosen.includes(one.card_no))
  if (cards.reduce((sum, { cents }) => sum + cents, 0) < payment.cents) return refuse('卡余额不足')
  let rest = payment.cents
  payment.cards = cards.map((card) => {
    const cents = Math.min(card.cents, rest)
    card.cents -= cents
    rest -= cents
    return { card_no: card.card_no, cents }
  })
  payments.push(payment)
  return settle(payment)
}

/** Pays a shop for somebody who is in the portal, or whose code it has scanned. */
export function payShopFromWallet(me: Person, merchant_id: unknown, money: unknown): Reply {
  const payment = prepare(me, OrderKind.scanToPay, { type: PayType.talentWallet, merchant_id, money })
  return typeof payment === 'string' ? refuse(payment) : payFromWallet(me, payment)
}

function payFromWallet(me: Person, payment: Payment): Reply {
  const wallet = walletOf(me.id)
  if (!wallet || wallet.cents < payment.cents) return refuse('人才钱包余额不足')
  wallet.cents -= payment.cents
  payments.push(payment)
  return settle(payment)
}

/** Bills are known by the place of their payment among all. */
export const getBillId = (payment: Payment) => payments.indexOf(payment) + 1

const soldPage = '/pages/appmerchant/index/order/Order-details'
/** What a shop has to do once it is paid for, where it does it, by the kind of the order. */
const toDo: Record<number, [title: string, page: string]> = {
  [OrderKind.goods]: ['有新订单', soldPage],
  [OrderKind.coupon]: ['卖出一张券', soldPage],
  [OrderKind.meal]: ['有人订餐', soldPage],
  [OrderKind.homestay]: ['有人订房', soldPage],
  [OrderKind.takeaway]: ['有新的外卖订单', '/pages/wmall/shopper/order_detail/order_detail'],
  [OrderKind.express]: ['有新订单', soldPage],
}
/** The shop learns that something was bought, also where that has cost no money. */
export function notifySeller(shopId: number, order: Order | undefined, payment?: Payment) {
  const seller = findShopById(shopId)?.user_id
  const [title, page] = toDo[order?.order_type ?? 0] ?? []
  if (order && title) return notify(seller, title, `${page}?id=${order.id}`)
  const bill = '/pages/appmerchant/index/purchaseVoucher/billingDetails2'
  if (payment)
    notifyAboutPayment(seller, `收款 ${toYuan(payment.cents + payment.subsidy)} 元`, `${bill}?id=${getBillId(payment)}`)
  return undefined
}

function settle(payment: Payment): Reply {
  const me = payment.personId ? findPersonById(payment.personId) : guest
  if (!me) return refuse('账号已注销')
  if (payment.paidAt) return refuse('订单已支付')
  payment.paidAt = nowInSeconds()
  const { paid, shop, payee, subsidy } = kinds.get(payment.orderType)!
  payment.subsidy = subsidy?.(payment.fields, me) ?? 0
  payment.orderId = paid(payment.fields, me, payment.cents)
  const order = findOrderById(payment.orderId)
  payment.shopId = shop ? Number(shop(payment.fields)) : sellerOf(order)
  if (order) order.order_pay_way = getPaymentMethodName(payment)
  addSpending(me.id, payment.shopId, payment.cents)
  notifyAboutPayment(
    me.id,
    `付款成功 ${toYuan(payment.cents)} 元`,
    `/pages/my/check/check_detail?id=${getBillId(payment)}`,
  )
  notifySeller(payment.shopId, order, payment)
  payDirectly(payment, payee?.(payment.fields))
  return receipt(payment)
}

function payDirectly(payment: Payment, payee: Payee | undefined) {
  if (!payee) return
  payment.payee = payee
  const person = findPersonById(payee.id)
  if (person) person.cents += payment.cents
  notifyAboutPayment(payee.id, `收款 ${toYuan(payment.cents)} 元`, payee.page)
}

const receipt = ({ orderId, cents }: Payment) => ok({ order_id: orderId, money: toYuan(cents) }, '支付成功')

/** Some kinds aren't named: a part of an order of doors, beef, money for a pupil's card, a fee by the number of its order, and paying a shop by its code. */
function unnamed(fields: Fields) {
  if (fields.payment_order || fields.order_number) return OrderKind.doorsBySalesman
  if (isBeefOrder(fields)) return beefOrderKind
  if (fields.school_type) return campusCardTopUpKind
  if (fields.jlb) return jlbSchoolFeeKind
  if (Number(fields.orderid) >= firstChipSaleId) return chipSaleKind
  return fields.orderid ? orderFeeKind : OrderKind.scanToPay
}

/**
 * The payment that an app was handed, or why it can't be made. WeChat and Alipay name a prepared one; the mini
 * program brings the whole order, with the user's token, and has it priced here.
 */
function handedOver(fields: Fields, me: Person | undefined): Payment | Reply {
  const code = fields.prepayid ?? fields.out_trade_no
  const prepared = payments.find((one) => one.code === code)
  if (prepared) {
    const { personId, orderType, fields } = prepared
    // Another tab may have paid the order meanwhile.
    const again = prepare(findPersonById(personId) ?? guest, orderType, fields)
    return !prepared.paidAt && typeof again === 'string' ? refuse(again) : prepared
  }
  const kind = Number(fields.order_type ?? unnamed(fields))
  const payer = me ?? (forGuests.includes(kind) && !fields.token ? guest : undefined)
  if (!payer) return refuse('token不能为空', 401)
  const payment = prepare(payer, kind, fields)
  return typeof payment === 'string' ? refuse(payment) : payment
}

/** What a payment app will take, in yuan: it says so before the user agrees. */
export function getExternalPaymentAmount(fields: Fields, me: Person | undefined): Reply {
  const payment = handedOver(fields, me)
  return 'msg' in payment ? payment : ok(toYuan(payment.cents))
}

/** What the payment apps do when the user agrees. */
export function completeExternalPayment({ sheet_id, ...fields }: Fields, me: Person | undefined): Reply {
  const before = sheet_id && payments.find(({ sheetId }) => sheetId === sheet_id)
  if (before) return receipt(before)
  const payment = handedOver(fields, me)
  if ('msg' in payment) return payment
  if (!payments.includes(payment)) payments.push(payment)
  const reply = settle(payment)
  if (reply.code === 1) payment.sheetId = sheet_id
  return reply
}
