import { storage } from '@/common/storage'
import { getUnconfirmedActions, isRecentAction, type UnconfirmedAction } from '@/runtime/unconfirmedActions'
import { store } from '@/store'
import type { PageTarget } from '../openOrRefetchPage'
import type { PaymentStatusPage } from './getPaymentStatusPage'
import { hashOrder } from './hashOrder'

/** A payment that may already have succeeded. */
export interface UnconfirmedPayment extends UnconfirmedAction, PaymentStatusPage {
  /**
   * Name of the app in which the user pays. Empty if the user pays with neither WeChat nor Alipay, for example from the
   * balance.
   */
  app: string
  /** Hash of the `contents` option of `createPayHandler`, which identifies the order without its number. */
  contents?: string
  /** Number of the order. Undefined if the payment also creates the order, or if the page only knows the order's id. */
  orderNumber?: string
  /**
   * The user has seen the warning about this payment and then paid for a different order. Only show the warning again
   * if the user is about to pay for this payment's order a second time.
   */
  passed?: boolean
}

/** Returns only the payments among the user's unconfirmed actions. */
export function getUnconfirmedPayments(userId: unknown) {
  // Only payments have a `bill` field, which names the page where the user can check them.
  const isPayment = (action: UnconfirmedAction): action is UnconfirmedPayment => 'bill' in action
  return getUnconfirmedActions(userId).filter(isPayment)
}

/**
 * Whether two payments may be for the same order. The record of a new order's payment contains no order number, so two
 * orders with the same products also count as the same order.
 */
export function isSameOrder(payment: UnconfirmedPayment, otherPayment: UnconfirmedPayment) {
  const hashes = [payment.what, payment.contents].filter(Boolean)
  return [otherPayment.what, otherPayment.contents].some((hash) => hashes.includes(hash))
}

/** Returns the id of the app's user. The user's data may not have loaded yet, but `storage` already contains the id. */
export const getCurrentUserId = () => store.userInfo.id ?? storage.get('user_id')

/**
 * Whether the app knows that the user has recently paid for an order. The server may only mark the order as paid a few
 * seconds later.
 */
export function isPaymentReported(orderNumber: string | undefined) {
  if (!orderNumber) return false
  const orderHash = hashOrder({}, orderNumber)
  return getUnconfirmedPayments(getCurrentUserId()).some(({ what, done }) => done && what === orderHash)
}

/** Whether the user has opened WeChat or Alipay for a payment in the last ten minutes. */
export const hasRecentExternalPayment = () =>
  getUnconfirmedPayments(getCurrentUserId()).some((payment) => payment.app && isRecentAction(payment))

/**
 * Returns the question to ask before cancelling an order, if the user may have paid for this order in the last ten
 * minutes. Returns undefined if there was no such payment.
 *
 * Some payments, such as those for errands, coupons and homestays, contain no order number. They may be for any order
 * in the same order list.
 */
export function findCancelWarning(orderListPage: PageTarget, orderNumber?: string) {
  const recentPayments = getUnconfirmedPayments(getCurrentUserId()).filter(
    (payment) => payment.look === orderListPage && isRecentAction(payment),
  )
  const mayBePaid = recentPayments.some(
    (payment) => !payment.orderNumber || !orderNumber || payment.orderNumber === orderNumber,
  )
  return mayBePaid ? '如果刚才已支付此订单，到账需要一点时间。仍要取消订单？' : undefined
}
