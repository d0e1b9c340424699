import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import type { MerchantRecord } from '../../src/records/merchant.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { payments, type Payment } from '../pay.ts'
import { findOrderById } from './orders.ts'
import { findPersonById } from './people.ts'
import { reviews } from './reviews.ts'
import type { Shop } from './shops.ts'

interface Withdrawal {
  id: number
  /** Whose money it was: a merchant's, or with 0 a person's own. */
  shopId: number
  personId: number
  /** To the merchant's bank card, otherwise to WeChat. */
  toCard: boolean
  time: number
  cents: number
}

export const withdrawals = table('withdrawals', (): Withdrawal[] =>
  Array.from({ length: 16 }, (_, index) => ({
    id: 16 - index,
    shopId: 11,
    personId: 102,
    toCard: index % 4 === 1,
    time: hoursAgo(40 + 75 * index),
    cents: [20000, 500000, 15000, 8850][index % 4]!,
  })),
)

/** The order that was paid. Some kinds are kept elsewhere. */
export function findPaidOrder({ orderId, personId }: Payment) {
  const order = findOrderById(orderId)
  return order?.user_id === personId ? order : undefined
}

/** Unlike the number under which it was paid, this holds for an order that was placed before, too. */
export const getIncomeKind = (payment: Payment) => findPaidOrder(payment)?.order_type ?? payment.orderType

/** The platform keeps the money for these until the customer has got them. */
const isKept = (payment: Payment) =>
  [OrderKind.goods, OrderKind.coupon, OrderKind.meal, OrderKind.homestay].includes(getIncomeKind(payment))
/** What the shop doesn't take back stays sold. */
const isHandedOver = (payment: Payment) =>
  [OrderState.received, OrderState.done, OrderState.refused].includes(findPaidOrder(payment)?.status ?? 0)

/** What the payment service keeps of a payment. */
export const payFee = (cents: number) => Math.round(cents * 0.0038)

/** The way of a meal is the rider's. */
const rideOf = (payment: Payment) =>
  getIncomeKind(payment) === OrderKind.takeaway ? toCents(findPaidOrder(payment)?.takefood_ps as string | undefined) : 0

/** What reached the merchant of a payment; the platform bears the fee where it keeps the money or the city adds some. */
export const received = (payment: Payment) =>
  payment.cents + payment.subsidy - rideOf(payment) - (payment.subsidy || isKept(payment) ? 0 : payFee(payment.cents))

/** What came into a merchant's purse and stayed there, the latest first. */
export const getShopIncome = (shop: Shop) =>
  payments
    .filter((one) => one.shopId === shop.id && one.paidAt && !one.refundedAt)
    .filter((one) => !isKept(one) || isHandedOver(one))
    .toSorted((one, other) => other.paidAt - one.paidAt)

export const sum = (amounts: number[]) => amounts.reduce((total, cents) => total + cents, 0)

/** What is in a merchant's purse now, in cents. */
export const getShopBalance = (shop: Shop) =>
  shop.opening +
  sum(getShopIncome(shop).map(received)) -
  sum(withdrawals.filter((one) => one.shopId === shop.id).map(({ cents }) => cents))

export const day = (time: number) => formatTime(time, 'YYYY-MM-DD')

/** What a merchant sees of himself. */
export function merchantRecord(shop: Shop): MerchantRecord {
  const { opening, ...record } = shop
  const today = getShopIncome(shop).filter(({ paidAt }) => day(paidAt) === day(nowInSeconds()))
  return {
    ...record,
    username: findPersonById(shop.user_id)?.record.user_nickname,
    count: reviews.filter(({ merchant_message_id }) => merchant_message_id === shop.id).length,
    // Pages know the one purse under two names.
    balance: toYuan(getShopBalance(shop)),
    born_balance: toYuan(getShopBalance(shop)),
    today_born_balance: toYuan(sum(today.map(({ cents, subsidy }) => cents + subsidy))),
  }
}
