import { toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import type { MerchantRecord } from '../../src/records/merchant.ts'
import { hoursAgo, now, table } from '../kept.ts'
import { payments, type Payment } from '../pay.ts'
import { orderById } from './orders.ts'
import { personById } from './people.ts'
import { reviews } from './reviews.ts'
import type { Shop } from './shops.ts'

/** A merchant's money lies in two wallets: `balance` is paid out to WeChat, `born_balance` to his bank card. */
type Wallet = 'balance' | 'born_balance'

interface Withdrawal {
  id: number
  /** Whose money it was: a merchant's, or with 0 a person's own. */
  shopId: number
  personId: number
  wallet: Wallet
  time: number
  cents: number
}

export const withdrawals = table('withdrawals', (): Withdrawal[] =>
  Array.from({ length: 16 }, (_, index) => ({
    id: 16 - index,
    shopId: 11,
    personId: 102,
    wallet: index % 4 === 1 ? 'born_balance' : 'balance',
    time: hoursAgo(40 + 75 * index),
    cents: [20000, 500000, 15000, 8850][index % 4]!,
  })),
)

/** The order that was paid. Some kinds are kept elsewhere. */
export function orderOf({ orderId, personId }: Payment) {
  const order = orderById(orderId)
  return order?.user_id === personId ? order : undefined
}

/** Unlike the number under which it was paid, this holds for an order that was placed before, too. */
export const kindOf = (payment: Payment) => orderOf(payment)?.order_type ?? payment.orderType

/** Goods, coupons, meals and stays: the platform keeps the money until the customer has got them. */
const isKept = (payment: Payment) => [1, 3, 6, 9].includes(kindOf(payment))
const isHandedOver = (payment: Payment) => [4, 5].includes(orderOf(payment)?.status ?? 0)

const walletOf = (payment: Payment): Wallet => (payment.subsidy || isKept(payment) ? 'balance' : 'born_balance')

/** What the payment service keeps of a payment. */
export const payFee = (cents: number) => Math.round(cents * 0.0038)

/** What reached the merchant of a payment. */
export const received = (payment: Payment) =>
  payment.cents + payment.subsidy - (walletOf(payment) === 'born_balance' ? payFee(payment.cents) : 0)

/** What came into a merchant's wallet and stayed there, the latest first. */
export const incomeOf = (shop: Shop, wallet: Wallet) =>
  payments
    .filter((one) => one.shopId === shop.id && one.paidAt && !one.refundedAt && walletOf(one) === wallet)
    .filter((one) => !isKept(one) || isHandedOver(one))
    .toSorted((one, other) => other.paidAt - one.paidAt)

export const sum = (amounts: number[]) => amounts.reduce((total, cents) => total + cents, 0)

/** What is in a merchant's wallet now, in cents. */
export const walletCents = (shop: Shop, wallet: Wallet) =>
  shop.opening[wallet] +
  sum(incomeOf(shop, wallet).map(received)) -
  sum(withdrawals.filter((one) => one.shopId === shop.id && one.wallet === wallet).map(({ cents }) => cents))

export const day = (time: number) => formatTime(time, 'YYYY-MM-DD')

/** What a merchant sees of himself. */
export function merchantRecord(shop: Shop): MerchantRecord {
  const { opening, ...record } = shop
  const today = incomeOf(shop, 'born_balance').filter(({ paidAt }) => day(paidAt) === day(now()))
  return {
    ...record,
    username: personById(shop.user_id)?.record.user_nickname,
    count: reviews.filter(({ merchant_message_id }) => merchant_message_id === shop.id).length,
    balance: toYuan(walletCents(shop, 'balance')),
    born_balance: toYuan(walletCents(shop, 'born_balance')),
    today_born_balance: toYuan(sum(today.map(({ cents }) => cents))),
  }
}
