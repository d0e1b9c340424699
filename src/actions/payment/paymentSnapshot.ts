import { toCents } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { getOrderFingerprint } from './hashOrder'
import type { OrderOrProblem, PayOptions, PayOrder } from './payOptions'

/** The order and the amount that the user sees at a certain time. The app compares snapshots to find out what changed. */
export interface PaymentSnapshot {
  /**
   * The result of `getOrderFingerprint`, or 'nothing' if nothing is left to pay for. Undefined while the order is
   * incomplete, for example because a fee is loading.
   */
  orderFingerprint?: string
  /** 0 if the amount isn't known. */
  amountInCents: number
}

export const getPaymentSnapshot = (options: PayOptions, amountInYuan?: Numeric | null): PaymentSnapshot => ({
  orderFingerprint: getFingerprintIfComplete(options.order()),
  amountInCents: toCents(amountInYuan),
})

function getFingerprintIfComplete(order: OrderOrProblem<PayOrder>) {
  if (order === undefined) return 'nothing'
  // If the page returns an error message instead of an order, the order is incomplete.
  return typeof order === 'object' ? getOrderFingerprint(order) : undefined
}

/** Returns the snapshot. If its order or its amount is unknown, takes the value from `fallback`. */
export const fillUnknownValues = (
  snapshot: PaymentSnapshot | undefined,
  fallback: PaymentSnapshot,
): PaymentSnapshot => ({
  orderFingerprint: snapshot?.orderFingerprint ?? fallback.orderFingerprint,
  amountInCents: snapshot?.amountInCents || fallback.amountInCents,
})

export const orderChangeMessage = '订单有变动，请核对后支付'
export const priceChangeMessage = '价格有变动，请核对订单'

/** Returns a message if the order or its amount has changed between two snapshots. */
export function findOrderChangeMessage(earlier: PaymentSnapshot, current: PaymentSnapshot) {
  // Compare the orders first. If somebody has paid the deposit, for example, the final payment is due. It would be wrong
  // to say that the price has changed.
  const areOrdersKnown = earlier.orderFingerprint !== undefined && current.orderFingerprint !== undefined
  if (areOrdersKnown && earlier.orderFingerprint !== current.orderFingerprint) return orderChangeMessage
  const wasAmountKnown = earlier.amountInCents > 0
  return wasAmountKnown && earlier.amountInCents !== current.amountInCents ? priceChangeMessage : undefined
}
