import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import type { MerchantRecord } from '../../src/records/merchant.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { payments, type Payment } from '../pay.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { getPickupCardPayment } from './coupons.ts'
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

/** Returns the order that a payment belongs to, or undefined if the order isn't in the `orders` table. */
export function findPaidOrder({ orderId, personId }: Payment) {
  const order = findOrderById(orderId)
  // IDs are only unique within a table, so make sure that this order belongs to the user who paid.
  return order?.user_id === personId ? order : undefined
}

/**
 * Returns the type of the order that a payment belongs to. Prefers the type in the order itself, because
 * `payment.orderType` can be a general value such as `orderFeeKind`.
 */
export const getPaymentOrderType = (payment: Payment) => findPaidOrder(payment)?.order_type ?? payment.orderType

/** Types of orders for which the platform holds the payment until the customer has received the order. */
const heldOrderTypes: number[] = [OrderKind.goods, OrderKind.coupon, OrderKind.meal, OrderKind.homestay]
/** Whether the platform only credits the payment to the shop once the customer has received the order. */
const isHeldUntilOrderReceived = (payment: Payment) => heldOrderTypes.includes(getPaymentOrderType(payment))

/** States of orders that the customer has received. `refused` means that the shop has refused a return. */
const receivedStates: number[] = [OrderState.received, OrderState.done, OrderState.refused]
const hasCustomerReceivedOrder = (payment: Payment) => receivedStates.includes(findPaidOrder(payment)?.status ?? 0)

/** Share of each payment that WeChat or Alipay keeps as a fee. */
const paymentFeeRate = 0.0038

/** Returns the part of a takeaway payment that goes to the rider, in cents. Returns 0 for all other orders. */
function getRiderFeeInCents(payment: Payment) {
  if (getPaymentOrderType(payment) !== OrderKind.takeaway) return 0
  // `takefood_ps` is the delivery fee in yuan.
  const deliveryFee = findPaidOrder(payment)?.takefood_ps as string | undefined
  return toCents(deliveryFee)
}

/** Returns how much of a payment is credited to the shop, in cents. */
export function getCreditedCents(payment: Payment) {
  // The platform pays the fee for subsidised payments, and for payments that it holds until the order is received.
  const isFeePaidByPlatform = payment.subsidy > 0 || isHeldUntilOrderReceived(payment)
  const paymentFee = isFeePaidByPlatform ? 0 : Math.round(payment.cents * paymentFeeRate)
  return payment.cents + payment.subsidy - getRiderFeeInCents(payment) - paymentFee
}

function isCreditedToShop(payment: Payment) {
  if (!payment.paidAt || payment.refundedAt) return false
  return isHeldUntilOrderReceived(payment) ? hasCustomerReceivedOrder(payment) : true
}

/** Returns the payments that have been credited to a shop's balance, newest first. */
export const getCreditedPayments = (shop: Shop) =>
  payments
    .filter((payment) => payment.shopId === shop.id && isCreditedToShop(payment))
    .toSorted((a, b) => b.paidAt - a.paidAt)

export const sumCents = (amounts: number[]) => amounts.reduce((total, cents) => total + cents, 0)

/** Returns the payments to a shop that haven't been refunded, even if the platform still holds the money. */
export const getUnrefundedShopPayments = (shop: Shop) =>
  payments.filter(({ shopId, paidAt, refundedAt }) => shopId === shop.id && paidAt && !refundedAt)

/**
 * Returns the shop's turnover from a payment, in cents: what the customer has paid with money and with pickup cards,
 * plus the amount that the city adds for a city voucher.
 */
export function getTurnoverInCents({ cents, subsidy, fields, personId }: Payment) {
  return cents + subsidy + getPickupCardPayment(fields.user_third_coupon_id, personId).cents
}

/** Returns a shop's current balance in cents. */
export function getShopBalance(shop: Shop) {
  const creditedCents = sumCents(getCreditedPayments(shop).map(getCreditedCents))
  const shopWithdrawals = withdrawals.filter(({ shopId }) => shopId === shop.id)
  const withdrawnCents = sumCents(shopWithdrawals.map(({ cents }) => cents))
  return shop.openingBalance + creditedCents - withdrawnCents
}

export const formatIsoDate = (time: number) => formatTime(time, 'YYYY-MM-DD')

/** Converts a shop to the record that the API returns to the shop's owner. Only this record contains the balance. */
export function toMerchantRecord(shop: Shop): MerchantRecord {
  const { openingBalance, ...record } = shop
  const today = formatIsoDate(nowInSeconds())
  const todaysPayments = getUnrefundedShopPayments(shop).filter(({ paidAt }) => formatIsoDate(paidAt) === today)
  const balance = toYuan(getShopBalance(shop))
  return {
    ...record,
    username: findPersonById(shop.user_id)?.record.user_nickname,
    // Number of reviews
    count: reviews.filter(({ merchant_message_id }) => merchant_message_id === shop.id).length,
    // Some pages show `balance`, others show `born_balance`.
    balance,
    born_balance: balance,
    // Despite its name, `today_born_balance` is today's turnover. It includes money that the platform still holds.
    today_born_balance: toYuan(sumCents(todaysPayments.map(getTurnoverInCents))),
  }
}
