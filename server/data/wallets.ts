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
  /** The shop whose money was withdrawn, or 0 if the money came from the user's personal balance. */
  shopId: number
  /** The user who withdrew the money. */
  personId: number
  /** Whether the money went to the shop's bank card. Otherwise, it went to WeChat. */
  isToBankCard: boolean
  time: number
  cents: number
}

export const withdrawals = table('withdrawals', (): Withdrawal[] =>
  Array.from({ length: 16 }, (_, index) => ({
    id: 16 - index,
    shopId: 11,
    personId: 102,
    isToBankCard: index % 4 === 1,
    time: hoursAgo(40 + 75 * index),
    cents: [20000, 500000, 15000, 8850][index % 4]!,
  })),
)

/** Returns the order that was paid, or undefined if orders of its kind aren't in the `orders` table. */
export function findPaidOrder({ orderId, personId }: Payment) {
  const order = findOrderById(orderId)
  // An order in another table may have the same ID. Only accept an order of the user who paid.
  return order?.user_id === personId ? order : undefined
}

/**
 * Returns the order type of a payment. Takes it from the paid order if possible, because `payment.orderType` can be a
 * general value such as `orderFeeKind`.
 */
export const getPaymentOrderType = (payment: Payment) => findPaidOrder(payment)?.order_type ?? payment.orderType

const kindsHeldByPlatform: number[] = [OrderKind.goods, OrderKind.coupon, OrderKind.meal, OrderKind.homestay]
/** Whether the platform holds the money until the customer has received the order. */
const isHeldByPlatform = (payment: Payment) => kindsHeldByPlatform.includes(getPaymentOrderType(payment))

/** Order states in which the customer has received the order. After a refused return, the customer keeps the order. */
const receivedStates: number[] = [OrderState.received, OrderState.done, OrderState.refused]
const hasCustomerReceivedOrder = (payment: Payment) => receivedStates.includes(findPaidOrder(payment)?.status ?? 0)

/** Returns the fee that WeChat or Alipay deducts from a payment. */
const getPaymentFee = (cents: number) => Math.round(cents * 0.0038)

/** Returns the part of a takeaway payment that goes to the rider, in cents. Returns 0 for all other orders. */
function getDeliveryFee(payment: Payment) {
  if (getPaymentOrderType(payment) !== OrderKind.takeaway) return 0
  return toCents(findPaidOrder(payment)?.takefood_ps as string | undefined)
}

/** Returns how much of a payment is credited to the shop, in cents. */
export function getCreditedCents(payment: Payment) {
  // The platform covers the payment fee if it holds the money, or if the city subsidises the payment.
  const isFeeCovered = payment.subsidy > 0 || isHeldByPlatform(payment)
  const paymentFee = isFeeCovered ? 0 : getPaymentFee(payment.cents)
  return payment.cents + payment.subsidy - getDeliveryFee(payment) - paymentFee
}

/** Returns the payments that have been credited to a shop's balance, newest first. */
export const getCreditedPayments = (shop: Shop) =>
  payments
    .filter(({ shopId, paidAt, refundedAt }) => shopId === shop.id && paidAt && !refundedAt)
    .filter((payment) => !isHeldByPlatform(payment) || hasCustomerReceivedOrder(payment))
    .toSorted((a, b) => b.paidAt - a.paidAt)

export const sumCents = (amounts: number[]) => amounts.reduce((total, cents) => total + cents, 0)

/** Returns a shop's current balance in cents. */
export function getShopBalance(shop: Shop) {
  const income = sumCents(getCreditedPayments(shop).map(getCreditedCents))
  const shopWithdrawals = withdrawals.filter(({ shopId }) => shopId === shop.id)
  const withdrawnCents = sumCents(shopWithdrawals.map(({ cents }) => cents))
  return shop.openingBalance + income - withdrawnCents
}

export const formatDay = (time: number) => formatTime(time, 'YYYY-MM-DD')

/** Returns a shop's data as its owner sees it, including the balance. */
export function toMerchantRecord(shop: Shop): MerchantRecord {
  const { openingBalance, ...record } = shop
  const today = formatDay(nowInSeconds())
  const todaysPayments = getCreditedPayments(shop).filter(({ paidAt }) => formatDay(paidAt) === today)
  const balance = toYuan(getShopBalance(shop))
  return {
    ...record,
    username: findPersonById(shop.user_id)?.record.user_nickname,
    count: reviews.filter(({ merchant_message_id }) => merchant_message_id === shop.id).length,
    // Some pages read the balance from `balance`, others from `born_balance`.
    balance,
    born_balance: balance,
    today_born_balance: toYuan(sumCents(todaysPayments.map(({ cents, subsidy }) => cents + subsidy))),
  }
}
